import {injectable} from 'tsyringe'
import {request} from '@/core/request/client'

/** Where the market's pages are, and what lets the user in. */
export type AppMarketConfig = {webUrl: string; token: string}

const marketServer = process.env.EXPO_PUBLIC_APP_MARKET_SERVER

/** The market is run apart from the factory's server. */
@injectable()
export class AppMarketApi {
  async fetchAppMarketConfig() {
    if (!marketServer) throw new Error('应用市场尚未开通')
    return request.postFullUrl<AppMarketConfig>(marketServer)
  }
}
