import type {ComponentType} from 'react'
import {ClassManageScreen} from '@/basedata/category'
import {CommonFormEditScreen, CommonFormScreen} from '@/basedata/code-table'
import {ColorCardDetailScreen, ColorCardEditScreen, ColorCardManageScreen} from '@/basedata/color-card'
import {ColorGroupDetailScreen} from '@/basedata/color-group'
import {ChooseColorScreen, ColorManageScreen, SizeManageScreen} from '@/basedata/color-size'
import {ChooseProcessScreen, ProcessDetailScreen, ProcessManageScreen} from '@/basedata/process'
import {ProcessFlowManageScreen, ProcessFlowScreen} from '@/basedata/process-flow'
import {ChooseSizeScreen, SizeGroupDetailScreen} from '@/basedata/size-group'
import {PreviewFDFScreen} from '@/component/preview-pdf-screen'
import {BalanceAdjustDetailScreen} from '@/finance/balance-adjust'
import {PayBillDetailScreen, PayBillScreen} from '@/finance/pay-bill'
import {AboutScreen} from '@/mine/about'
import {PasswordModify} from '@/mine/password'
import {SensitiveSettingScreen} from '@/mine/sensitive'
import {SettingScreen} from '@/mine/setting'
import {AddClientScreen, ClientListScreen} from '@/partner/client'
import {DepartmentDetailScreen, DepartmentManageScreen} from '@/partner/department'
import {ProviderDetailScreen, ProviderListScreen} from '@/partner/provider'
import {PermissionSettingScreen, RoleManageDetailScreen, RoleManageScreen} from '@/partner/role'
import {StaffDetailScreen, StaffListScreen} from '@/partner/staff'
import {ProviderOrVuzavadScreen} from '@/partner/trader'
import {InvDetailScreen, InvManageScreen} from '@/partner/warehouse'
import {WorkerDetailScreen, WorkerListScreen} from '@/partner/worker'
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
  ColorGroupDetailScreen: () => ColorGroupDetailScreen,
  ColorCardManageScreen: () => ColorCardManageScreen,
  ColorCardDetailScreen: () => ColorCardDetailScreen,
  ColorCardEditScreen: () => ColorCardEditScreen,
  CommonFormScreen: () => CommonFormScreen,
  CommonFormEditScreen: () => CommonFormEditScreen,
  ClassManageScreen: () => ClassManageScreen,
  ChooseSizeScreen: () => ChooseSizeScreen,
  ChooseColorScreen: () => ChooseColorScreen,
  ColorManageScreen: () => ColorManageScreen,
  SizeManageScreen: () => SizeManageScreen,
  SizeGroupDetailScreen: () => SizeGroupDetailScreen,
  ProcessManageScreen: () => ProcessManageScreen,
  ChooseProcessScreen: () => ChooseProcessScreen,
  ProcessDetailScreen: () => ProcessDetailScreen,
  ProcessFlowManageScreen: () => ProcessFlowManageScreen,
  ProcessFlowScreen: () => ProcessFlowScreen,
  PayBillScreen: () => PayBillScreen,
  PayBillDetailScreen: () => PayBillDetailScreen,
  BalanceAdjustDetailScreen: () => BalanceAdjustDetailScreen,
  ClientListScreen: () => ClientListScreen,
  AddClientScreen: () => AddClientScreen,
  ProviderListScreen: () => ProviderListScreen,
  ProviderDetailScreen: () => ProviderDetailScreen,
  ProviderOrVuzavadScreen: () => ProviderOrVuzavadScreen,
  DepartmentManageScreen: () => DepartmentManageScreen,
  DepartmentDetailScreen: () => DepartmentDetailScreen,
  InvManageScreen: () => InvManageScreen,
  InvDetailScreen: () => InvDetailScreen,
  RoleManageScreen: () => RoleManageScreen,
  RoleManageDetailScreen: () => RoleManageDetailScreen,
  PermissionSettingScreen: () => PermissionSettingScreen,
  SensitiveSettingScreen: () => SensitiveSettingScreen,
  StaffListScreen: () => StaffListScreen,
  StaffDetailScreen: () => StaffDetailScreen,
  WorkerListScreen: () => WorkerListScreen,
  WorkerDetailScreen: () => WorkerDetailScreen,
  SettingScreen: () => SettingScreen,
  PasswordModify: () => PasswordModify,
  AboutScreen: () => AboutScreen,
}

type Coming = (typeof comingScreens)[keyof typeof comingScreens][number]
export type RouteName = keyof typeof screens | Coming

declare module '@/component/screen' {
  interface ScreenNames extends Record<RouteName, true> {}
}

const coming = Object.values(comingScreens)
  .flat()
  .map((name): [string, GetScreen] => [name, () => NotOpenYet])

const all: Record<string, GetScreen> = {...Object.fromEntries(coming), ...screens}

/** Every screen that can be opened over the tab bar, by the name under which others open it. */
export const routes = all as Record<RouteName, GetScreen>
