import Boxes from 'lucide-react-native/icons/boxes'
import ClipboardPen from 'lucide-react-native/icons/clipboard-pen'
import Factory from 'lucide-react-native/icons/factory'
import Layers from 'lucide-react-native/icons/layers'
import ListPlus from 'lucide-react-native/icons/list-plus'
import PackagePlus from 'lucide-react-native/icons/package-plus'
import ScanLine from 'lucide-react-native/icons/scan-line'
import Shirt from 'lucide-react-native/icons/shirt'
import {DefaultTheme} from '@/component/basics/theme'
import {MaterialType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import type {Entry} from './entry'

const {stock} = permissionMap.homePage
const {order, basic, production} = permissionMap.workbench

type FastEntry = Entry & {right: {id: string}}

const tiles = [
  {key: 'shopOrder', title: '款式订单', icon: ClipboardPen, right: order.shoporder, screen: 'OrderByProductScreen'},
  {
    key: 'processOrdering',
    title: '生产下单',
    icon: ListPlus,
    right: order.productorder.add,
    screen: 'ProductionPlanEditScreen',
  },
  {
    key: 'matNew',
    title: '新增款号',
    icon: PackagePlus,
    right: basic.matCode.add,
    screen: 'MatEditScreen',
    param: {isDetail: false},
  },
  {
    key: 'produceBatchPurIn',
    title: '生产入库',
    icon: Factory,
    right: production.batchPurIn.add,
    screen: 'ProduceBatchPurInScreen',
  },
  {key: 'scanPurIn', title: '扫码接收', icon: ScanLine, right: production.scanPurIn.add, screen: 'ScanPurInScreen'},
] as const satisfies readonly FastEntry[]

export const fastMenu: readonly FastEntry[] = tiles
export type FastKey = (typeof tiles)[number]['key']

type StockTile = Omit<Entry, 'title'> & {
  /** Told what the factory calls its main material. */
  title: (main: string) => string
  /** Of the server's stock totals. */
  field: string
  color: string
  right: {id: string}
}

export const invTiles: StockTile[] = [
  {
    key: 'fabric',
    title: (main: string) => `${main}库存`,
    field: 'fabricInvNum',
    icon: Layers,
    color: DefaultTheme.colors.primaryThemeColor,
    right: stock.fabric,
    screen: 'FabricInvScreen',
    param: {materialType: MaterialType.Fabric, type: 'inv'},
  },
  {
    key: 'accessories',
    title: () => '辅料库存',
    field: 'accessoriesInvNum',
    icon: Boxes,
    color: '#E08A00',
    right: stock.accessories,
    screen: 'FabricInvScreen',
    param: {materialType: MaterialType.Accessories, type: 'inv'},
  },
  {
    key: 'product',
    title: () => '成衣库存',
    field: 'matProductInvNum',
    icon: Shirt,
    color: '#1F9D63',
    right: stock.clothing,
    screen: 'ProductInvScreen',
  },
]
