import {requireNativeModule} from 'expo'
import {File, Paths} from 'expo-file-system'
import {startActivityAsync} from 'expo-intent-launcher'
import {mayStore} from '@/platform/album/permission'
import type {Installer} from './installer'

const appPackage = requireNativeModule<{isVersionOfThisApp: (uri: string) => Promise<boolean>}>('AppPackage')

const mayRead = 1

export const installer: Installer = {
  mayStore: () => mayStore(),
  async download(url, name, {onProgress, signal}) {
    const file = new File(Paths.cache, name)
    if (file.exists) file.delete()
    const task = File.createDownloadTask(url, file, {
      signal,
      onProgress: ({bytesWritten, totalBytes}) => onProgress(bytesWritten, totalBytes),
    })
    await task.downloadAsync()
    return file.uri
  },
  isGenuine: file => appPackage.isVersionOfThisApp(file),
  remove: file => new File(file).delete(),
  async open(file) {
    try {
      await startActivityAsync('android.intent.action.VIEW', {
        data: new File(file).contentUri,
        type: 'application/vnd.android.package-archive',
        flags: mayRead,
      })
    } catch (error) {
      throw new Error('无法打开系统的安装程序，请重试', {cause: error})
    }
  },
}
