import type {BaseDataSelectType} from '@/component/choosers/common-choose-view'
import {
  AccessoriesApi,
  type ApiMethod,
  type CodeList,
  type Either,
  FabricApi,
  ProductApi,
  type RowFrom,
  StaffApi,
} from '@/core/api'
import {MaterialType} from '@/core/enums'
import {container} from '@/core/inject'
import {markedName} from '@/core/names'
import type {StockRow} from './stock/warehouses'

type GoodsListed = Either<
  Either<RowFrom<FabricApi['fetchFabricList']>, RowFrom<AccessoriesApi['fetchAccessoriesList']>>,
  RowFrom<ProductApi['fetchProductList']>
>
/** What one bill has moved of a material. */
export type FlowRow = RowFrom<FabricApi['invFlow']>
/** The same by SKU. */
export type FlowLine = Pick<RowFrom<FabricApi['skuInoutFlow']>, 'batchNo' | 'num'> & Pick<StockRow, 'qzCaption'>

/** What differs between the goods that warehouses hold. */
export type GoodsKind = {
  /** How bills name it. */
  matType: number
  /** Which warehouses hold it: their chooser, and their type. */
  warehouses: BaseDataSelectType
  warehouseType: string
  /** The code list of the bills that move it. */
  billTypes: CodeList
  api: {
    list: ApiMethod<{rows: GoodsListed[]}>
    stock: ApiMethod<{rows: StockRow[]}>
    flow: ApiMethod<{rows: FlowRow[]}>
    flowLines: ApiMethod<{rows: FlowLine[]}>
  }
}

/** Made when first asked for: the tables of operations are there by then. */
let kinds: Record<MaterialType, GoodsKind> | undefined

function allKinds() {
  if (kinds) return kinds
  const [fabric, accessories, product] = [
    container.resolve(FabricApi),
    container.resolve(AccessoriesApi),
    container.resolve(ProductApi),
  ]
  kinds = {
    [MaterialType.Fabric]: {
      matType: 1,
      warehouses: 'fabricInv',
      warehouseType: '1',
      billTypes: 'domainBillTypeForFabric',
      api: {
        list: fabric.fetchFabricList,
        stock: fabric.fabricInv,
        flow: fabric.invFlow,
        flowLines: fabric.skuInoutFlow,
      },
    },
    [MaterialType.Accessories]: {
      matType: 2,
      warehouses: 'accessoriesInv',
      warehouseType: '2',
      billTypes: 'domainBillTypeForAccessories',
      api: {
        list: accessories.fetchAccessoriesList,
        stock: accessories.accessoriesInv,
        flow: accessories.invFlow,
        flowLines: accessories.skuInoutFlow,
      },
    },
    [MaterialType.Product]: {
      matType: 3,
      warehouses: 'ProductInv',
      warehouseType: '4',
      billTypes: 'domainBillTypeForMatProduct',
      api: {
        list: product.fetchProductList,
        stock: product.productInv,
        flow: product.invFlow,
        flowLines: product.skuInoutFlow,
      },
    },
  }
  return kinds
}

/** An address has the type as text, or not at all. */
export const goodsKind = (type: MaterialType) => allKinds()[type] ?? allKinds()[MaterialType.Fabric]

export type Warehouse = {id: number; name: string}

/** The warehouses for such goods that are in use; with `hasDisabled` the others too, so marked: to look something up. */
export async function fetchWarehouses(type: MaterialType, hasDisabled = false): Promise<Warehouse[]> {
  const typeId = goodsKind(type).warehouseType
  const {data} = await container
    .resolve(StaffApi)
    .fetchInventoryList({...(!hasDisabled && {flag: 1}), pageSize: 0, typeId})
  const rows = (data?.rows ?? []) as Warehouse[]
  return rows.map(row => ({...row, name: markedName(row.name, (row as {flag?: number}).flag === 0)}))
}

/** Where there is just one, nobody has to choose it. */
export async function onlyWarehouse(type: MaterialType): Promise<Warehouse | undefined> {
  const [first, ...others] = await fetchWarehouses(type)
  return others.length ? undefined : first
}
