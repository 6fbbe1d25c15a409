import {AccessoriesApi, type AnswerOf, type ApiMethod, type Either, FabricApi, type RowFrom} from '@/core/api'
import type {MaterialTitle} from '@/core/bizParamsStore'
import {BillType, MaterialType} from '@/core/enums'
import {container} from '@/core/inject'
import type {MaterialRow} from '@/core/material/skuLine'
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

/** One sort of document: a purchase order or a purchase-in, of fabric or of accessories. */
export type PurchaseDocument = {
  materialType: MaterialType
  isOrder: boolean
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
      materialType: Fabric,
      isOrder: true,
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
      materialType: Fabric,
      isOrder: false,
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
      materialType: Accessories,
      isOrder: true,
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
      materialType: Accessories,
      isOrder: false,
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

/** What of a material comes in, what is ordered, and what an order's goods come in by. */
export const billTypesOf = (materialType: MaterialType) =>
  materialType === MaterialType.Fabric
    ? {
        bill: BillType.FabricPurchase,
        order: BillType.FabricPurchaseOrder,
        receipt: BillType.FabricPurchaseOrderPurin,
      }
    : {
        bill: BillType.AccessoriesPurchase,
        order: BillType.AccessoriesPurchaseOrder,
        receipt: BillType.AccessoriesPurchaseOrderPurin,
      }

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
