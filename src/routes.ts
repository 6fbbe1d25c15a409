import type {ComponentType} from 'react'
import {PreviewFDFScreen} from '@/component/preview-pdf-screen'
import {SettingScreen} from '@/mine/setting'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import {InvDetailScreen, InvManageScreen} from '@/partner/warehouse'
import {comingScreens} from '@/shell/comingScreens'
import {DetailScreen} from '@/shell/detail-screen'
import {MineScreen} from '@/shell/mine'
import {AppTab} from '@/shell/navigators/appTab'
import {NotOpenYet} from '@/shell/notOpenYet'
import {OverDueListScreen} from '@/shell/overdue'
import {UploadLogScreen} from '@/shell/upload-log-screen'
import {WebViewScreen} from '@/shell/web-view-screen'

type GetScreen = () => ComponentType<any>

/** A function a screen: its module runs when the screen is first opened, not at start. */
const screens = {
  /** The tab bar with its five screens. */
  HomeScreen: () => AppTab,
  MineScreen: () => MineScreen,
  DetailScreen: () => DetailScreen,
  WebViewScreen: () => WebViewScreen,
  OverDueListScreen: () => OverDueListScreen,
  UploadLogScreen: () => UploadLogScreen,
  PreviewFDFScreen: () => PreviewFDFScreen,
  ClientListScreen: () => ClientListScreen,
  AddClientScreen: () => AddClientScreen,
  InvManageScreen: () => InvManageScreen,
  InvDetailScreen: () => InvDetailScreen,
  SettingScreen: () => SettingScreen,
} satisfies Record<string, GetScreen>

type Coming = (typeof comingScreens)[keyof typeof comingScreens][number]
export type RouteName = keyof typeof screens | Coming

const coming = Object.values(comingScreens)
  .flat()
  .map((name): [string, GetScreen] => [name, () => NotOpenYet])

/** Every screen that can be opened over the tab bar, by the name under which others open it. */
export const routes = {...Object.fromEntries(coming), ...screens} as unknown as Record<RouteName, GetScreen>
