import {Linking, Platform} from 'react-native'
import {alertUtil} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {installer} from '@/platform/install'

const packageName = 'hfn-vuzavad'

@store
export class UpgradeDownloadStore {
  percent = 0
  isUpgrading = false
  private closed = new AbortController()

  async upgrade(address?: string) {
    if (!address) return Toast.show('获取下载链接失败')
    // Only the system's own store installs there.
    if (Platform.OS === 'ios') return Linking.openURL(address)
    if (await installer.mayStore().catch(() => false)) await this.download(address, packageName)
    else await alertUtil.alert('请开启存储权限')
  }

  /** Only what has come whole, and is a version of this very app by its own maker, reaches the installer. */
  async download(address: string, name: string) {
    this.setUpgrading(true)
    const file = await this.fetch(address, `${name}.apk`)
    this.setUpgrading(false)
    if (!file) return
    Toast.show('下载完成')
    await installer.open(file).catch(error => Toast.show(messageOf(error)))
  }

  private async fetch(address: string, name: string) {
    const {signal} = this.closed
    try {
      if (!isSafe(address)) throw new Error(`not by https: ${address}`)
      const file = await installer.download(address, name, {signal, onProgress: this.setProgress})
      if (await installer.isGenuine(file)) return file
      installer.remove(file)
      throw new Error(`not a version of this app: ${address}`)
    } catch (error) {
      qxlog(`upgrade: ${messageOf(error)}`)
      if (!signal.aborted) Toast.show('下载安装包失败，请重试')
    }
  }

  /** With the dialog goes its download: no installer opens unasked later on. */
  cancel() {
    this.closed.abort()
  }

  private setUpgrading(isUpgrading: boolean) {
    this.isUpgrading = isUpgrading
  }
  /** A server that doesn't tell the size leaves the bar where it is. */
  private setProgress(written: number, total: number) {
    if (total > 0) this.percent = (written / total) * 100
  }
}

/** A server in the house has no certificate. What it sends is installed only if the app's maker has signed it. */
const isSafe = (address: string) => address.startsWith('https:') || useGlobalData(UserStore).isOwnServer(address)
