import {UserStore} from '@/core/session/userStore'
import {singletonStore} from '@/core/store'
import {appVersion} from '@/platform/app-info'
import {AppMarketApi, type AppMarketConfig} from './appMarketApi'

/** The addresses of the app market's pages for the signed-in user. */
@singletonStore
export class AppMarketSvc {
  appMarketConfig?: AppMarketConfig

  constructor(
    private appMarketApi: AppMarketApi,
    private userStore: UserStore,
  ) {}

  async loadAppMarketConfg() {
    const {data} = await this.appMarketApi.fetchAppMarketConfig()
    this.setConfig(data)
  }
  private setConfig(config: AppMarketConfig) {
    this.appMarketConfig = config
  }

  getURLCommonParam() {
    const {mobile, userId} = this.userStore.user
    return {
      mktToken: this.appMarketConfig?.token,
      hideNav: 1,
      appName: 'hfnPro',
      version: appVersion,
      phone: mobile,
      sn: userId,
      json: encodeURIComponent(JSON.stringify({showEsignJumpBtn: false, statusBarHeight: 0})),
    }
  }

  get appMarketURL() {
    return this.pageURL('', {hideNav: 0})
  }
  get cloudBillURL() {
    return this.pageURL('/detail', {skipAppCode: 'cloudBill'})
  }
  get vktURL() {
    return this.pageURL('/detail', {skipAppCode: 'vkt'})
  }

  private pageURL(page: string, more: object) {
    const query = Object.entries({...this.getURLCommonParam(), ...more}).map(([key, value]) => `${key}=${value ?? ''}`)
    return `${this.appMarketConfig?.webUrl ?? ''}/portal/#/portal${page}?${query.join('&')}`
  }
}

const names = ['shopName', 'userName', 'epName']

/** Names may hold any character and are encoded; the rest of the query is so already. */
export function marketPageAddress(address: string) {
  const [page, query] = splitAt(address, '?')
  const pairs = query?.split('&').map(pair => {
    const [key, value = ''] = splitAt(pair, '=')
    return `&${names.includes(key) ? `${key}=${encodeURIComponent(value)}` : pair}`
  })
  return `${page}${pairs ? `?${pairs.join('')}` : ''}&appName=hfnVuzavad`
}

function splitAt(text: string, sign: string): [string, string?] {
  const place = text.indexOf(sign)
  return place < 0 ? [text] : [text.slice(0, place), text.slice(place + 1)]
}
