import {EmptyView} from '@/component/lists/empty-view'
import {DetailStore} from '@/component/screens/detail-screen'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {type GoodsRow, lineOfGoods} from '@/core/material/goodsLine'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {type ColumnLooks, type ColumnName, MaterialGroup, MaterialLines, stockUnit} from '@/material'
import {withBatch} from './goodsBillStore'

type Full<Header, Row> = {mainBean: Header & {matType?: number}; details: Row[]}

/** A bill about goods in a warehouse, to read. Subclasses carry `@store`. */
export abstract class GoodsDetailStore<Header extends object, Row extends object = GoodsRow> extends DetailStore<
  Header,
  Row,
  Full<Header, Row>
> {
  materialType = MaterialType.Fabric
  materialLines = new MaterialLines()

  /** As the list has it, until the bill itself has come. */
  setMaterialType(type: MaterialType | string = MaterialType.Fabric) {
    this.materialType = Number(type)
  }
  protected lineOf(row: Row): MaterialSkuLine {
    const {getImageUrlsByArr: picturesOf} = useGlobalData(DocSvc)
    return lineOfGoods(row as unknown as GoodsRow, {materialType: this.materialType, picturesOf})
  }
  protected partsOf(data?: Full<Header, Row>): {record?: Header; lines?: Row[]} {
    this.materialType = Number(data?.mainBean?.matType ?? 1) - 1
    this.materialLines.fill((data?.details ?? []).map(this.lineOf))
    return super.partsOf(data)
  }
}

type Look = {title?: string; columns?: ColumnName[]; looks?: ColumnLooks}

/** Its lines, a card for each material or style. */
export function goodsCards(store: GoodsDetailStore<any, any>, {title, columns = ['num'], looks}: Look = {}) {
  const {materialType, materialLines} = store
  if (!materialLines.rows.length) return [{title, body: <EmptyView />}]
  return materialLines.groups.map((rows, place) => ({
    title: place ? undefined : title,
    body: (
      <MaterialGroup
        isRead
        lines={materialLines}
        rows={rows}
        materialType={materialType}
        columns={() => withBatch(materialType, columns)}
        looks={looks}
        side={stockUnit}
      />
    ),
  }))
}
