import type {ComponentType} from 'react'
import {basedataScreens} from '@/basedata/screens'
import {cuttingScreens} from '@/cutting/screens'
import {financeScreens} from '@/finance/screens'
import {inventoryScreens} from '@/inventory/screens'
import {materialScreens} from '@/material/screens'
import {mineScreens} from '@/mine/screens'
import {partnerScreens} from '@/partner/screens'
import {printScreens} from '@/print/screens'
import {processScreens} from '@/process/screens'
import {produceScreens} from '@/produce/screens'
import {purchaseScreens} from '@/purchase/screens'
import {salesScreens} from '@/sales/screens'
import {shellScreens} from '@/shell/screens'
import {statisticsScreens} from '@/statistics/screens'

type GetScreen = () => ComponentType<any>

/** Each area hands out its own, a function a screen: its module runs when the screen is first opened, not at start. */
const screens = {
  ...shellScreens,
  ...basedataScreens,
  ...cuttingScreens,
  ...financeScreens,
  ...inventoryScreens,
  ...materialScreens,
  ...mineScreens,
  ...processScreens,
  ...partnerScreens,
  ...purchaseScreens,
  ...salesScreens,
  ...statisticsScreens,
  ...produceScreens,
  ...printScreens,
}

export type RouteName = keyof typeof screens

declare module '@/component/screens/screen' {
  interface ScreenNames extends Record<RouteName, true> {}
}

/** Every screen that can be opened over the tab bar, by the name under which others open it. */
export const routes: Record<RouteName, GetScreen> = screens
