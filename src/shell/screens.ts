import {PreviewFDFScreen} from '@/print/preview-pdf-screen'
import {DetailScreen} from './detail-screen'
import {MineScreen} from './mine'
import {AppTab} from './navigators/appTab'
import {OverDueListScreen} from './overdue'
import {UploadLogScreen} from './upload-log-screen'
import {WebViewScreen} from './web-view-screen'

export const shellScreens = {
  /** The tab bar with its five screens. */
  HomeScreen: () => AppTab,
  MineScreen: () => MineScreen,
  DetailScreen: () => DetailScreen,
  WebViewScreen: () => WebViewScreen,
  OverDueListScreen: () => OverDueListScreen,
  UploadLogScreen: () => UploadLogScreen,
  PreviewFDFScreen: () => PreviewFDFScreen,
}
