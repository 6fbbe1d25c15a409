import {AccessoriesApi, type AnswerOf, type ApiMethod, type Either, FabricApi, type RowFrom} from '@/core/api'
import type {MaterialTitle} from '@/core/bizParamsStore'
import {BillType, MaterialType} from '@/core/enums'
import {container} from '@/core/inject'
import {type MaterialRow, type MaterialSkuLine, stockNumOf, typedAirGap} from '@/core/material/skuLine'
import {permissionMap} from '@/core/permissionMap'
import {PrintApi} from '@/print/printApi'

type Right = {id: string}
type Rights = {add: Right; update: Right; edit: Right; invaild: Right; end?: Right; purin?: Right}

type Orders = Either<
  RowFrom<FabricApi['fetchFabricPurOrderList']>,
  RowFrom<AccessoriesApi['fetchAccessoriesPurOrderList']>
>
type Bills = Either<
  RowFrom<FabricApi['fetchFabricPurBillList']>,
  RowFrom<AccessoriesApi['fetchAccessoriesPurBillList']>
>
type PurchaseRow = Either<Orders, Bills>
type PurchaseLine = RowFrom<FabricApi['fabricDetailList']>
/** A bill, or a line of one. */
export type Listed = Either<PurchaseRow, PurchaseLine>

type Header<Method> = AnswerOf<Method> extends {mainBean: infer Bean} ? Bean : never
/** An order or a purchase-in, as it is read whole. */
export type PurchaseFull = {
  mainBean: Either<
    Either<Header<FabricApi['fetchFabricPurOrderDetail']>, Header<AccessoriesApi['fetchAccessoriesPurOrderDetail']>>,
    Either<Header<FabricApi['fetchFabricPurBillDetail']>, Header<AccessoriesApi['fetchAccessoriesPurBillDetail']>>
  >
  details: (MaterialRow & {receiptNum?: number})[]
}

/** What tells fabric and accessories apart where they are bought. */
const materials = {
  [MaterialType.Fabric]: {
    /** With which the names of its fields begin. */
    name: 'fabric',
    suppliers: 'fabricprovider',
    warehouses: 'fabricInv',
    goodsOf: ({matId, spec1Id}: MaterialSkuLine) => ({fabricId: matId, colorId: spec1Id}),
    /** By what its own price is known: all colours of a fabric have one. */
    pricedBy: ({matId}: MaterialSkuLine) => String(matId),
    bill: BillType.FabricPurchase,
    order: BillType.FabricPurchaseOrder,
    receipt: BillType.FabricPurchaseOrderPurin,
  },
  [MaterialType.Accessories]: {
    name: 'accessories',
    suppliers: 'accessoriesprovider',
    warehouses: 'accessoriesInv',
    goodsOf: ({matId, spec1Id, spec2Id}: MaterialSkuLine) => ({accessoriesId: matId, spec1Id, spec2Id}),
    pricedBy: ({skuId}: MaterialSkuLine) => `sku ${skuId}`,
    bill: BillType.AccessoriesPurchase,
    order: BillType.AccessoriesPurchaseOrder,
    receipt: BillType.AccessoriesPurchaseOrderPurin,
  },
} as const

type Bought = keyof typeof materials
export const boughtAs = (materialType: MaterialType) => materials[materialType as Bought]

/** What an order says, and what comes in. */
const orders = {
  isOrder: true,
  heading: '采购详情',
  rows: ['providerId', 'buyerId', 'invId', 'deliveryDate', 'remark', 'attachmentDocId'],
  lineToSend: ({id, num, price, rem: remark, units}: MaterialSkuLine) => ({
    ...{id, num, originalNumUnitId: units.purchaseUnit, price, remark},
  }),
} as const
const receipts = {
  isOrder: false,
  heading: '入库详情',
  rows: ['providerId', 'partnerBillNo', 'buyerId', 'invId', 'purTime', 'remark'],
  lineToSend: (line: MaterialSkuLine) => ({
    ...orders.lineToSend(line),
    relBillDetId: line.relBillDetId,
    num: stockNumOf(line) || line.num,
    originalNum: line.num,
    stockConversionRate: line.units.rate,
    batchNo: line.batchNo,
    ...(line.materialType === MaterialType.Fabric && {airGap: typedAirGap(line)}),
  }),
} as const

/** One sort of document: a purchase order or a purchase-in, of fabric or of accessories. */
export type PurchaseDocument = (typeof orders | typeof receipts) & {
  materialType: Bought
  title: MaterialTitle
  rights: Rights
  api: {
    list: ApiMethod<{rows: PurchaseRow[]}>
    /** Line by line. */
    lines?: ApiMethod<{rows: PurchaseLine[]}>
    read: ApiMethod<PurchaseFull>
    save: ApiMethod
    invalidate: ApiMethod
    finish?: ApiMethod
    print: ApiMethod
    share?: ApiMethod
    lastPrice: ApiMethod
  }
}

const {fabrics, accessorieser} = permissionMap.workbench

type OfOrder = {[K in 'add' | 'update' | 'invaild' | 'end' | 'purin']: Right}

/** Orders are edited by whoever may add one. */
const toOrder = ({add, update, invaild, end, purin}: OfOrder): Rights => ({
  ...{add, update, edit: add, invaild, end, purin},
})
/** What has come is there: nobody can end it. */
const toReceive = ({add, update, invaild}: Omit<OfOrder, 'end' | 'purin'>, edit: Right): Rights => ({
  ...{add, update, edit, invaild},
})

/** Made when first asked for: the tables of operations are there by then. */
let documents: Record<'fabricOrder' | 'fabricIn' | 'accessoriesOrder' | 'accessoriesIn', PurchaseDocument> | undefined

function allDocuments() {
  if (documents) return documents
  const [fabric, accessories, print] = [
    container.resolve(FabricApi),
    container.resolve(AccessoriesApi),
    container.resolve(PrintApi),
  ]
  const {Fabric, Accessories} = MaterialType
  documents = {
    fabricOrder: {
      ...orders,
      materialType: Fabric,
      title: main => `${main}采购`,
      rights: toOrder(fabrics.purchaseOrder),
      api: {
        list: fabric.fetchFabricPurOrderList,
        read: fabric.fetchFabricPurOrderDetail,
        save: fabric.saveFabricPurOrder,
        invalidate: fabric.invalideFabricPurOrder,
        finish: fabric.terminalFabricPurOrder,
        print: fabric.printPurOrder,
        share: fabric.sharePurOrder,
        lastPrice: fabric.lastPurOrderPrice,
      },
    },
    fabricIn: {
      ...receipts,
      materialType: Fabric,
      title: main => `${main}入库`,
      rights: toReceive(fabrics.purchaseSaleOrder, fabrics.purchaseSaleOrder.update),
      api: {
        list: fabric.fetchFabricPurBillList,
        lines: fabric.fabricDetailList,
        read: fabric.fetchFabricPurBillDetail,
        save: fabric.saveFabricPurBill,
        invalidate: fabric.invalideFabricPurBill,
        print: print.printFabricPurInBill,
        lastPrice: fabric.lastPurInPrice,
      },
    },
    accessoriesOrder: {
      ...orders,
      materialType: Accessories,
      title: '辅料采购',
      rights: toOrder(accessorieser.purchaseOrder),
      api: {
        list: accessories.fetchAccessoriesPurOrderList,
        read: accessories.fetchAccessoriesPurOrderDetail,
        save: accessories.saveAccessoriesPurOrder,
        invalidate: accessories.invalideAccessoriesPurOrder,
        finish: accessories.terminalAccessoriesPurOrder,
        print: accessories.printPurOrder,
        share: accessories.sharePurOrder,
        lastPrice: accessories.lastPurOrderPrice,
      },
    },
    accessoriesIn: {
      ...receipts,
      materialType: Accessories,
      title: '辅料入库',
      rights: toReceive(accessorieser.purchaseSaleOrder, accessorieser.purchaseSaleOrder.add),
      api: {
        list: accessories.fetchAccessoriesPurBillList,
        lines: fabric.accessoriesDetailList,
        read: accessories.fetchAccessoriesPurBillDetail,
        save: accessories.saveAccessoriesPurBill,
        invalidate: accessories.invalideAccessoriesPurBill,
        print: print.printAccessoriesPurInBill,
        lastPrice: accessories.lastPurInPrice,
      },
    },
  }
  return documents
}

export type UsualInv = {typeId: number; id: number; name: string}

/** Where yarn, or cloth, was last brought: `typeId` says which of them. */
export const usualInvOf = (bill?: {usualInvs?: UsualInv[]}, typeId?: unknown) =>
  bill?.usualInvs?.find(inv => String(inv.typeId) === String(typeId))

export type PurchaseKind = {
  /** What is saved. */
  document: PurchaseDocument
  /** The order of which goods are received. */
  order?: PurchaseDocument
}

/** What an editor, a list or a detail of this type is about. */
export function purchaseKind(type: BillType): PurchaseKind {
  const {fabricOrder, fabricIn, accessoriesOrder, accessoriesIn} = allDocuments()
  const kinds: Partial<Record<BillType, PurchaseKind>> = {
    [BillType.FabricPurchase]: {document: fabricIn},
    [BillType.FabricPurchaseOrder]: {document: fabricOrder},
    [BillType.FabricPurchaseOrderPurin]: {document: fabricIn, order: fabricOrder},
    [BillType.AccessoriesPurchase]: {document: accessoriesIn},
    [BillType.AccessoriesPurchaseOrder]: {document: accessoriesOrder},
    [BillType.AccessoriesPurchaseOrderPurin]: {document: accessoriesIn, order: accessoriesOrder},
  }
  return kinds[type] ?? {document: fabricIn}
}
