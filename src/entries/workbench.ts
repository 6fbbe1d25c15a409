import ArrowDownUp from 'lucide-react-native/icons/arrow-down-up'
import ArrowLeftRight from 'lucide-react-native/icons/arrow-left-right'
import BadgeJapaneseYen from 'lucide-react-native/icons/badge-japanese-yen'
import Banknote from 'lucide-react-native/icons/banknote'
import Boxes from 'lucide-react-native/icons/boxes'
import ClipboardList from 'lucide-react-native/icons/clipboard-list'
import ClipboardPen from 'lucide-react-native/icons/clipboard-pen'
import Coins from 'lucide-react-native/icons/coins'
import Factory from 'lucide-react-native/icons/factory'
import FileCheck from 'lucide-react-native/icons/file-check'
import FileText from 'lucide-react-native/icons/file-text'
import HandCoins from 'lucide-react-native/icons/hand-coins'
import Handshake from 'lucide-react-native/icons/handshake'
import Layers from 'lucide-react-native/icons/layers'
import ListTree from 'lucide-react-native/icons/list-tree'
import Package from 'lucide-react-native/icons/package'
import PackageCheck from 'lucide-react-native/icons/package-check'
import PackageOpen from 'lucide-react-native/icons/package-open'
import PackagePlus from 'lucide-react-native/icons/package-plus'
import PackageSearch from 'lucide-react-native/icons/package-search'
import Palette from 'lucide-react-native/icons/palette'
import PiggyBank from 'lucide-react-native/icons/piggy-bank'
import Pipette from 'lucide-react-native/icons/pipette'
import ReceiptText from 'lucide-react-native/icons/receipt-text'
import RotateCcw from 'lucide-react-native/icons/rotate-ccw'
import Route from 'lucide-react-native/icons/route'
import Ruler from 'lucide-react-native/icons/ruler'
import RulerDimensionLine from 'lucide-react-native/icons/ruler-dimension-line'
import Scale from 'lucide-react-native/icons/scale'
import ScanBarcode from 'lucide-react-native/icons/scan-barcode'
import ScanLine from 'lucide-react-native/icons/scan-line'
import Scissors from 'lucide-react-native/icons/scissors'
import Send from 'lucide-react-native/icons/send'
import Shapes from 'lucide-react-native/icons/shapes'
import Shield from 'lucide-react-native/icons/shield'
import ShieldCheck from 'lucide-react-native/icons/shield-check'
import Shirt from 'lucide-react-native/icons/shirt'
import ShoppingBag from 'lucide-react-native/icons/shopping-bag'
import ShoppingBasket from 'lucide-react-native/icons/shopping-basket'
import ShoppingCart from 'lucide-react-native/icons/shopping-cart'
import SlidersHorizontal from 'lucide-react-native/icons/sliders-horizontal'
import Spline from 'lucide-react-native/icons/spline'
import SwatchBook from 'lucide-react-native/icons/swatch-book'
import Truck from 'lucide-react-native/icons/truck'
import Users from 'lucide-react-native/icons/users'
import Wallet from 'lucide-react-native/icons/wallet'
import Weight from 'lucide-react-native/icons/weight'
import {DefaultTheme} from '@/component/basics/theme'
import type {MaterialTitle} from '@/core/bizParamsStore'
import {BillType, MaterialType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import type {CodeTableKey} from './codeTables'
import type {Entry} from './entry'

const {homePage, workbench} = permissionMap

/** Its screen is given the entry's key as `type`, beside `param`. */
type WorkbenchEntry = Omit<Entry, 'title' | 'key' | 'screen'> & {
  title: MaterialTitle
  right: {id: string}
} & (
    | {key: string; screen: Exclude<Entry['screen'], 'CommonFormScreen'>}
    | {key: CodeTableKey; screen: 'CommonFormScreen'}
  )

type EntryGroup = {
  key: string
  title: string
  right: {id: string}
  /** Each group has a colour of its own, so that a place is found again. */
  color: string
  tint: string
  items: readonly WorkbenchEntry[]
}

const groups = [
  {
    key: 'goods',
    title: '商品',
    right: workbench.goods,
    color: DefaultTheme.colors.primaryThemeColor,
    tint: '#FFF0E8',
    items: [
      {
        key: 'matNew',
        title: '新增款号',
        icon: PackagePlus,
        right: workbench.basic.matCode.add,
        screen: 'MatEditScreen',
      },
      {key: 'mat', title: '款号管理', icon: Shirt, right: workbench.basic.matCode, screen: 'MatManageScreen'},
      {
        key: 'fabric',
        title: main => `${main}管理`,
        icon: Layers,
        right: workbench.basic.fabric,
        screen: 'FabricInvScreen',
        param: {materialType: MaterialType.Fabric, type: 'manage'},
      },
      {
        key: 'accessories',
        title: '辅料管理',
        icon: Boxes,
        right: workbench.basic.accessories,
        screen: 'FabricInvScreen',
        param: {materialType: MaterialType.Accessories, type: 'manage'},
      },
    ],
  },
  {
    key: 'production',
    title: '生产',
    right: workbench.production,
    color: DefaultTheme.colors.blueColor,
    tint: '#EDF1FE',
    items: [
      {
        key: 'processOutSource',
        title: '外发单',
        icon: Truck,
        right: workbench.process.processOutSource,
        screen: 'ProcessOutSourceListScreen',
      },
      {
        key: 'processOutSourcePurIn',
        title: '接收单',
        icon: PackageCheck,
        right: workbench.process.processOutSourcePurin,
        screen: 'ProcessOutSourceListScreen',
        param: {isPurIn: true},
      },
      {
        key: 'invout',
        title: '领料记录',
        icon: ClipboardList,
        right: workbench.order.pickingout,
        screen: 'InvOutRecordScreen',
        param: {materialType: MaterialType.Fabric},
      },
      {
        key: 'processManage',
        title: '工序管理',
        icon: Scissors,
        right: workbench.process.processManage,
        screen: 'ProcessManageScreen',
      },
      {
        key: 'produceBatchPurIn',
        title: '生产入库',
        icon: Factory,
        right: workbench.production.batchPurIn.add,
        screen: 'ProduceBatchPurInScreen',
      },
    ],
  },
  {
    key: 'purchase',
    title: '采购',
    right: workbench.purchase,
    color: '#C2477F',
    tint: '#FCEDF4',
    items: [
      {
        key: 'productPurIn',
        title: '成衣采购',
        icon: ShoppingCart,
        right: workbench.order.productPurIn,
        screen: 'ProductPurInListScreen',
      },
      {
        key: 'FabricPurchaseOrder',
        title: main => `${main}采购`,
        icon: ShoppingBag,
        right: workbench.fabrics.purchaseOrder,
        screen: 'FabricPurchaseListScreen',
        param: {billType: BillType.FabricPurchaseOrder},
      },
      {
        key: 'AccessoriesPurchaseOrder',
        title: '辅料采购',
        icon: ShoppingBasket,
        right: workbench.accessorieser.purchaseOrder,
        screen: 'FabricPurchaseListScreen',
        param: {billType: BillType.AccessoriesPurchaseOrder},
      },
      {
        key: 'fabricPurchase',
        title: main => `${main}入库`,
        icon: PackageOpen,
        right: workbench.fabrics.purchaseSaleOrder,
        screen: 'FabricPurchaseListScreen',
        param: {billType: BillType.FabricPurchase},
      },
      {
        key: 'accessoriesPurchase',
        title: '辅料入库',
        icon: PackageSearch,
        right: workbench.accessorieser.purchaseSaleOrder,
        screen: 'FabricPurchaseListScreen',
        param: {billType: BillType.AccessoriesPurchase},
      },
    ],
  },
  {
    key: 'inv',
    title: '库存',
    right: homePage.stock,
    color: '#1F9D63',
    tint: '#E8F6EF',
    items: [
      {key: 'product', title: '成衣库存', icon: Shirt, right: homePage.stock.clothing, screen: 'ProductInvScreen'},
      {
        key: 'fabric',
        title: main => `${main}库存`,
        icon: Layers,
        right: homePage.stock.fabric,
        screen: 'FabricInvScreen',
        param: {materialType: MaterialType.Fabric, type: 'inv'},
      },
      {
        key: 'accessories',
        title: '辅料库存',
        icon: Boxes,
        right: homePage.stock.accessories,
        screen: 'FabricInvScreen',
        param: {materialType: MaterialType.Accessories, type: 'inv'},
      },
      {
        key: 'moveout',
        title: '调拨出库',
        icon: ArrowLeftRight,
        right: workbench.inv.moveout,
        screen: 'MoveoutListScreen',
        param: {materialType: MaterialType.Product},
      },
      {
        key: 'invAdjust',
        title: '库存调整',
        icon: SlidersHorizontal,
        right: workbench.inv.invAdjust,
        screen: 'InvAdjustListScreen',
      },
      {
        key: 'fabricProcess',
        title: '出入库',
        icon: ArrowDownUp,
        right: workbench.inv.invInOut,
        screen: 'FabricProcessListScreen',
      },
      {
        key: 'defectiveRepair',
        title: '返厂',
        icon: RotateCcw,
        right: workbench.inv.repair,
        screen: 'DefectiveRepairListScreen',
      },
    ],
  },
  {
    key: 'sale',
    title: '销售',
    right: workbench.sale,
    color: '#0E93B0',
    tint: '#E6F5F8',
    items: [
      {
        key: 'shoporder',
        title: '款式订单',
        icon: ClipboardPen,
        right: workbench.order.shoporder,
        screen: 'OrderByProductScreen',
      },
      {key: 'order', title: '客户订单', icon: FileText, right: workbench.order.saleOrder, screen: 'OrderListScreen'},
      {key: 'deliver', title: '发货', icon: Send, right: workbench.deliver.deliver, screen: 'DeliverScreen'},
    ],
  },
  {
    key: 'provider',
    title: '往来',
    right: workbench.provider,
    color: '#8A6D3B',
    tint: '#F6F1E7',
    items: [
      {
        key: 'provider',
        title: '供应商',
        icon: Handshake,
        right: workbench.provider.supplier,
        screen: 'ProviderListScreen',
        param: {providerListType: 'Provider'},
      },
      {
        key: 'processVuzavad',
        title: '加工厂',
        icon: Factory,
        right: workbench.provider.processingFactor,
        screen: 'ProviderListScreen',
        param: {providerListType: 'ProcessingVuzavad'},
      },
      {key: 'client', title: '客户', icon: Users, right: workbench.provider.client, screen: 'ClientListScreen'},
    ],
  },
  {
    key: 'fin',
    title: '财务',
    right: workbench.fin,
    color: '#E08A00',
    tint: '#FDF3E1',
    items: [
      {
        key: 'balanceAccount',
        title: '结算账户',
        icon: Wallet,
        right: workbench.fin.balanceAccount,
        screen: 'BalanceAccountScreen',
      },
      {key: 'finBill', title: '应付', icon: HandCoins, right: workbench.fin.finBill, screen: 'FinBillScreen'},
      {
        key: 'receiveBill',
        title: '应收单',
        icon: ReceiptText,
        right: workbench.fin.recBill,
        screen: 'ReceiveBillScreen',
      },
      {
        key: 'recPayBill',
        title: '收款单',
        icon: Banknote,
        right: workbench.fin.recPayBill,
        screen: 'PayBillScreen',
        param: {isRecBill: true},
      },
      {key: 'checkBill', title: '对账单', icon: FileCheck, right: workbench.fin.checkBill, screen: 'CheckBillScreen'},
      {
        key: 'prepayment',
        title: '预付款',
        icon: PiggyBank,
        right: workbench.fin.prepayment,
        screen: 'PrepaymentListScreen',
      },
      {
        key: 'processPrice',
        title: '计件工价',
        icon: BadgeJapaneseYen,
        right: workbench.fin.matProcessPrice,
        screen: 'MatProcessPriceScreen',
      },
      {
        key: 'workerSalary',
        title: '工资汇总',
        icon: Coins,
        right: workbench.fin.workerSalary,
        screen: 'WorkerSalaryScreen',
      },
    ],
  },
  {
    key: 'basic',
    title: '基础',
    right: workbench.basic,
    color: '#7A6FF0',
    tint: '#F1F0FE',
    items: [
      {
        key: 'color',
        title: '成衣颜色',
        icon: Palette,
        right: workbench.basic.colorManger,
        screen: 'SizeManageScreen',
        param: {colorSizeType: 'color'},
      },
      {key: 'size', title: '成衣尺码', icon: Ruler, right: workbench.basic.sizeManger, screen: 'SizeManageScreen'},
      {key: 'unit', title: '成衣单位', icon: Scale, right: workbench.basic.unit, screen: 'CommonFormScreen'},
      {
        key: 'category',
        title: '成衣类别',
        icon: ListTree,
        right: workbench.basic.category,
        screen: 'ClassManageScreen',
      },
      {
        key: 'standard',
        title: '执行标准',
        icon: ShieldCheck,
        right: workbench.basic.executiveStandard,
        screen: 'CommonFormScreen',
      },
      {key: 'safeclass', title: '安全类别', icon: Shield, right: workbench.basic.safeClass, screen: 'CommonFormScreen'},
      {
        key: 'fabricClass',
        title: main => `${main}类别`,
        icon: Shapes,
        right: workbench.basic.fabricClass,
        screen: 'CommonFormScreen',
      },
      {
        key: 'fabricUnit',
        title: main => `${main}单位`,
        icon: Weight,
        right: workbench.basic.fabricUnit,
        screen: 'CommonFormScreen',
      },
      {
        key: 'colorcard',
        title: '面料色卡',
        icon: SwatchBook,
        right: workbench.basic.colorCard,
        screen: 'ColorCardManageScreen',
      },
      {
        key: 'accessoriesClass',
        title: '辅料类别',
        icon: Shapes,
        right: workbench.basic.accessoriesClass,
        screen: 'CommonFormScreen',
      },
      {
        key: 'accessoriesUnit',
        title: '辅料单位',
        icon: Weight,
        right: workbench.basic.accessoriesUnit,
        screen: 'CommonFormScreen',
      },
      {
        key: 'accessoriesColor',
        title: '辅料颜色',
        icon: Pipette,
        right: workbench.basic.accessoriesColor,
        screen: 'CommonFormScreen',
      },
      {
        key: 'spec',
        title: '辅料规格',
        icon: RulerDimensionLine,
        right: workbench.basic.accessoriesSpec,
        screen: 'CommonFormScreen',
      },
      {key: 'pinType', title: '针型管理', icon: Spline, right: workbench.basic.pinType, screen: 'CommonFormScreen'},
    ],
  },
  {
    key: 'selfProduce',
    title: '自产',
    right: workbench.selfProduce,
    color: '#D14B3C',
    tint: '#FCECEA',
    items: [
      {
        key: 'cutsheet',
        title: '裁床单',
        icon: Scissors,
        right: workbench.selfProduce.cutSheet,
        screen: 'CutSheetsScreen',
      },
      {
        key: 'cutsheetPack',
        title: '跟包',
        icon: Package,
        right: workbench.selfProduce.pack,
        screen: 'CutSheetPackScreen',
      },
      {
        key: 'cutsheetPackScan',
        title: '扫码分包',
        icon: ScanLine,
        right: workbench.selfProduce.packScan,
        screen: 'CutSheetPackScanScreen',
      },
      {
        key: 'cutsheetPackReturn',
        title: '扫码交包',
        icon: ScanBarcode,
        right: workbench.selfProduce.packReturn,
        screen: 'CutSheetPackScanScreen',
        param: {isReturn: true},
      },
      {
        key: 'processTrack',
        title: '加工轨迹',
        icon: Route,
        right: workbench.selfProduce.packTracking,
        screen: 'ScanScreen',
      },
    ],
  },
] as const satisfies readonly EntryGroup[]

export const entryGroups: readonly EntryGroup[] = groups
export type WorkbenchKey = (typeof groups)[number]['items'][number]['key']
