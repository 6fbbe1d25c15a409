import type {LucideIcon} from 'lucide-react-native'
import ArrowRightLeft from 'lucide-react-native/icons/arrow-right-left'
import CircleCheckBig from 'lucide-react-native/icons/circle-check-big'
import ClipboardList from 'lucide-react-native/icons/clipboard-list'
import Factory from 'lucide-react-native/icons/factory'
import ListPlus from 'lucide-react-native/icons/list-plus'
import PackageMinus from 'lucide-react-native/icons/package-minus'
import PackagePlus from 'lucide-react-native/icons/package-plus'
import Pencil from 'lucide-react-native/icons/pencil'
import Printer from 'lucide-react-native/icons/printer'
import ShoppingBag from 'lucide-react-native/icons/shopping-bag'
import ShoppingBasket from 'lucide-react-native/icons/shopping-basket'
import Tag from 'lucide-react-native/icons/tag'
import type {MaterialTitle} from '@/core/bizParamsStore'
import {permissionMap} from '@/core/permissionMap'

const {produce} = permissionMap.homePage

type Oper = {
  key: string
  title: MaterialTitle
  icon: LucideIcon
  right: {id: string}
  /** Where production is managed by style, a plan's header can't be changed. */
  notByProduct?: boolean
}

/** What can be done with a plan in production, in the order of its menu. */
export const planOpers = [
  {key: 'finish', title: '完成', icon: CircleCheckBig, right: produce.finish},
  {key: 'purin', title: '入库', icon: Factory, right: produce.purin},
  {key: 'backMaterial', title: '退料', icon: PackageMinus, right: produce.back},
  {key: 'takeMaterial', title: '领料', icon: PackagePlus, right: produce.take},
  {key: 'printFenFaCard', title: '分发卡', icon: Printer, right: produce.printcard},
  {key: 'printProductionPlan', title: '计划单', icon: ClipboardList, right: produce.print},
  {key: 'accessoriesPurchase', title: '采辅料', icon: ShoppingBasket, right: produce.accessoriesPurchase},
  {key: 'fabricPurchase', title: main => `采${main}`, icon: ShoppingBag, right: produce.fabricPuchase},
  {key: 'appendNum', title: '补单', icon: ListPlus, right: produce.replenish},
  {key: 'edit', title: '编辑', icon: Pencil, right: produce.edit, notByProduct: true},
  {key: 'transmit', title: '转单', icon: ArrowRightLeft, right: produce.transmit},
  {key: 'barCode', title: '水洗唛', icon: Tag, right: produce.printBarCode},
] as const satisfies Oper[]

export type PlanOper = (typeof planOpers)[number]['key']

/** What was still outside when a plan was finished comes in all the same. */
export const lateOpers: readonly PlanOper[] = ['purin', 'backMaterial']
