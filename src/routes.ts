import type {ComponentType} from 'react'
import {fetchGestures} from '@/component/basics/gestures'
import {later} from '@/component/screens/later'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {shellScreens} from '@/shell/screens'

type GetScreen = () => ComponentType<any>

const areas: (() => Promise<object>)[] = []

/** An area's screens. Their code is fetched together, at the latest when the first of them is opened. */
function from<Area extends object, Name extends keyof Area & string>(
  load: () => Promise<Area>,
  names: readonly Name[],
) {
  let loaded: Area | undefined
  const fetchArea = async () => {
    loaded ??= await load()
    return loaded
  }
  areas.push(fetchArea)
  const screenOf = (area: Area, name: Name) => (area[name] as GetScreen)()
  const screens = names.map(name => {
    const Screen = later(async () => screenOf(await fetchArea(), name), {
      atOnce: () => loaded && screenOf(loaded, name),
      Header: NavigationHeader,
    })
    return [name, () => Screen]
  })
  return Object.fromEntries(screens) as Record<Name, GetScreen>
}

/** Each area says in its `screens.ts` what a name opens: that module runs when the screen is first opened. */
const screens = {
  ...shellScreens,
  ...from(
    async () => (await import('@/basedata/screens')).basedataScreens,
    [
      'ColorGroupDetailScreen',
      'ColorCardManageScreen',
      'ColorCardDetailScreen',
      'ColorCardEditScreen',
      'CommonFormScreen',
      'CommonFormEditScreen',
      'ClassManageScreen',
      'ChooseSizeScreen',
      'ChooseColorScreen',
      'ColorManageScreen',
      'SizeManageScreen',
      'SizeGroupDetailScreen',
      'ProcessManageScreen',
      'ChooseProcessScreen',
      'ProcessDetailScreen',
      'ProcessFlowManageScreen',
      'ProcessFlowScreen',
    ],
  ),
  ...from(
    async () => (await import('@/cutting/screens')).cuttingScreens,
    [
      'CutSheetsScreen',
      'CutSheetsDetailScreen',
      'CutSheetsCroppingScreen',
      'CutSheetsCroppingDetailScreen',
      'CutSheetPackScreen',
      'CutSheetPackScanScreen',
      'ScanScreen',
      'ProcessTrackScreen',
      'MatProcessPriceScreen',
      'WorkerSalaryScreen',
      'WorkerSalaryDetailScreen',
    ],
  ),
  ...from(
    async () => (await import('@/finance/screens')).financeScreens,
    [
      'FinBillScreen',
      'FinBillDetailScreen',
      'FinBillBlanceScreen',
      'PayBillScreen',
      'PayBillDetailScreen',
      'BalanceAdjustDetailScreen',
      'ProductPurinDetailScreen',
      'ReceiveBillScreen',
      'ReceiveBillBalanceScreen',
      'ReceiveBillBalanceDetailScreen',
      'CheckBillScreen',
      'BalanceAccountScreen',
      'BalanceAccountDetailScreen',
      'BalanceAccountFlowScreen',
      'PrepaymentListScreen',
      'PrepaymentScreen',
      'AccountsPayableScreen',
      'WriteOffListScreen',
    ],
  ),
  ...from(
    async () => (await import('@/inventory/screens')).inventoryScreens,
    [
      'CurInvScreen',
      'ProductInvScreen',
      'FabricCurInvScreen',
      'AccessoriesCurInvScreen',
      'ProductCurInvScreen',
      'MoveoutScreen',
      'MoveoutListScreen',
      'InvAdjustDetailScreen',
      'InvAdjustChooseMatScreen',
      'InvAdjustListScreen',
      'FabricProcessScreen',
      'FabricProcessListScreen',
      'FabricProcessDetailScreen',
      'InvOutScreen',
      'InvOutDetailScreen',
      'InvOutRecordScreen',
      'InvOutRecordDetailScreen',
      'ProductPurInScreen',
      'ProductPurInListScreen',
    ],
  ),
  ...from(
    async () => (await import('@/material/screens')).materialScreens,
    [
      'ChooseFabricScreen',
      'FabricDetailScreen',
      'FabricEditScreen',
      'FabricInvScreen',
      'MatDetailScreen',
      'MatEditScreen',
      'MatFabricEditScreen',
      'MatManageScreen',
      'MatMaterialSettingScreen',
      'MatSelectScreen',
    ],
  ),
  ...from(
    async () => (await import('@/mine/screens')).mineScreens,
    [
      'SensitiveSettingScreen',
      'SettingScreen',
      'PasswordModify',
      'AboutScreen',
      'AuthcodeManagerScreen',
      'AuthcodeDetailsScreen',
      'BindStaffScreen',
      'CompanyInfoScreen',
      'ParamSettingScreen',
      'HFNBindScreen',
    ],
  ),
  ...from(
    async () => (await import('@/process/screens')).processScreens,
    [
      'ProcessOutSourceListScreen',
      'ProcessPurInDetailScreen',
      'ProcessOutSourceDetailScreen',
      'ProductionPlanPurinDetailScreen',
      'ProduceBatchPurInScreen',
      'WattingForPurInScreen',
      'WattingForPurInDetailScreen',
      'WattingForPurInEditScreen',
      'ScanPurInScreen',
      'DefectiveRepairListScreen',
      'AddDefectiveRepairScreen',
      'DefectiveRepairDetailScreen',
      'DefectiveRepairStatisticScreen',
    ],
  ),
  ...from(
    async () => (await import('@/partner/screens')).partnerScreens,
    [
      'ClientListScreen',
      'AddClientScreen',
      'ProviderListScreen',
      'ProviderDetailScreen',
      'ProviderOrVuzavadScreen',
      'DepartmentManageScreen',
      'DepartmentDetailScreen',
      'InvManageScreen',
      'InvDetailScreen',
      'RoleManageScreen',
      'RoleManageDetailScreen',
      'PermissionSettingScreen',
      'StaffListScreen',
      'StaffDetailScreen',
      'WorkerListScreen',
      'WorkerDetailScreen',
    ],
  ),
  ...from(
    async () => (await import('@/purchase/screens')).purchaseScreens,
    [
      'BatchPurchaseScreen',
      'BatchPurchaseDetailScreen',
      'FabricPurchaseScreen',
      'FabricPurchaseDetailScreen',
      'FabricPurchaseListScreen',
    ],
  ),
  ...from(
    async () => (await import('@/sales/screens')).salesScreens,
    [
      'AddOrderScreen',
      'OrderListScreen',
      'OrderDetailScreen',
      'BalanceScreen',
      'DeliverScreen',
      'DeliverDetailScreen',
      'DeliverRecordScreen',
      'DeliverRecordDetailScreen',
    ],
  ),
  ...from(
    async () => (await import('@/statistics/screens')).statisticsScreens,
    [
      'DashBoardScreen',
      'StatisticsScreen',
      'ProductPlanSumScreen',
      'MatSumScreen',
      'MatSumDetailScreen',
      'ProcessOutScreen',
      'FabricSumScreen',
      'FabricSumDetailScreen',
      'FabricStatisticsScreen',
    ],
  ),
  ...from(
    async () => (await import('@/produce/screens')).produceScreens,
    [
      'FabricListScreen',
      'OrderByProductScreen',
      'OrderByProductDetailScreen',
      'ProductionProgressScreen',
      'RelationProviderListScreen',
      'ShopOrderScreen',
      'UnBindSKUListScreen',
      'ProductionPlanEditScreen',
      'ProductionPlanListScreen',
      'ProductionPlanDetailScreen',
      'PrintFenFaCardScreen',
      'ProductionPlanSumDetailScreen',
    ],
  ),
  ...from(
    async () => (await import('@/print/screens')).printScreens,
    ['PrinterListScreen', 'PrinterSettingScreen', 'BLESettingScreen'],
  ),
}

export type RouteName = keyof typeof screens

declare module '@/component/screens/screen' {
  interface ScreenNames extends Record<RouteName, true> {}
}

/** Every screen that can be opened over the tab bar, by the name under which others open it. */
export const routes: Record<RouteName, GetScreen> = screens

/** One area after another, while nothing else is to be done: a screen then opens at once, also without a network. */
export async function fetchScreens(): Promise<Record<RouteName, GetScreen>> {
  const all: Partial<Record<RouteName, GetScreen>> = {...shellScreens}
  for (const fetchArea of areas) Object.assign(all, await fetchArea())
  await fetchGestures()
  return all as Record<RouteName, GetScreen>
}
