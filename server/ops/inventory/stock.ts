/*
 * Answers how much fabric, accessories and garments there are: by SKU and warehouse, at processing
 * factories, under repair, or summed by style. For materials the figures come from skuStock and
 * heldBy and are reshaped here. For garments, garmentStock builds a report in SQL that serves the
 * garment operations directly and also supplies the SKUs inside the rows of stylesInStock. Who may
 * ask is decided by readers, by the kind of goods.
 */
import {specCaptions} from '../../figures/goodsFacts'
import {heldBy} from '../../figures/materialUse'
import {type Cell, styleInfos} from '../../figures/styleInfo'
import {type Material, matTypes, warehouses} from '../../fixed/goods'
import {parameterValue} from '../../kinds/basedata/parameter'
import {usualWarehouse} from '../../kinds/purchase/goods'
import {awaitedGarments} from '../../ledger/awaiting'
import {byStyle} from '../../ledger/planProgress'
import {garmentsInStock, skuStock} from '../../ledger/stockFigures'
import type {Operations, SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {anyOf, type Sql, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {idOf, qty, report} from '../../store/report'
import {Sent} from '../../store/sent'
import {listStyles} from '../material/styles'
import {qualityOf, readers} from './readers'

/**
 * If matIds was sent, matId is ignored.
 */
const matIdsOf = (sent: Sent) => (sent.has('matIds') ? sent.ids('matIds') : sent.ids('matId'))

/** Each SKU in each warehouse; a colour number's caption comes with its swatch. */
const materialStock = (material: Material) =>
  ({
    right: readers[material],
    run(sent, books) {
      const rows = skuStock(books, material, {
        matIds: matIdsOf(sent),
        skuIds: sent.ids('skuIds'),
        invId: sent.id('invId'),
      })
      // Batches are told for fabric alone, and just when the parameter is the text '1'.
      const hasBatches = material === 'fabric' && parameterValue(books, 'enable_fabric_batch_stock') === '1'
      // Inside this function the name hides the imported warehouses; here it is a map from
      // warehouse id to name.
      const warehouses = namesOf(
        books.db,
        'inventory',
        rows.map(row => row.invId),
      )
      // Captions for both specs of all rows are prepared at once, then looked up row by row.
      const captionOf = specCaptions(
        rows.flatMap(row => [row.spec1, row.spec2]),
        matTypes[material],
        books,
      )
      // The stored figures are taken out of the row first, so they don't go out beside the
      // converted ones. A batch without a number is answered as '0'.
      const answered = rows.map(({num, spec1, spec2, batches, awaited, ...row}) => ({
        ...row,
        spec1Id: spec1,
        spec2Id: spec2,
        invNum: fromInt(num, 4),
        purchaseNum: fromInt(awaited, 4),
        // An empty list would make the SKU disappear.
        ...(hasBatches &&
          batches.length && {
            batchInvNum: batches.map(batch => ({batchNo: batch.batchNo || '0', invNum: fromInt(batch.num, 4)})),
          }),
        qzCaption: {
          invId: warehouses.get(row.invId),
          spec1Id: captionOf(spec1),
          ...(material === 'accessories' && {spec2Id: captionOf(spec2)}),
        },
      }))
      // Nothing is paged here, so the total is simply the number of rows.
      return {rows: answered, total: answered.length}
    },
  }) satisfies SignedIn

/** What is left at a processing factory, or what it still has of all that it was given for one plan. */
const materialHeld = (material: Material) =>
  ({
    right: readers[material],
    run(sent, books) {
      const held = heldBy(books, material, sent.ids('matIds'), sent.id('proFactId'), sent.id('producePlanId'))
      // The same quantity goes out under two names, invNum and surplusNum.
      return {rows: held.map(({num, ...row}) => ({...row, invNum: fromInt(num, 4), surplusNum: fromInt(num, 4)}))}
    },
  }) satisfies SignedIn

/** By warehouse, colour and size. */
const garmentStock = (sent: Sent, books: Books, matIds: number[], awaited?: Sql) =>
  report(books, sent, {
    columns: {
      matId: sql`matId`,
      skuId: sql`sku.id`,
      invId: idOf('inventory')`holder`,
      spec1Id: idOf('dict')`cell.spec1Id`,
      spec2Id: idOf('dict')`cell.spec2Id`,
      invNum: qty`sum(iif(quality = 1, num, 0))`,
      defectNum: qty`sum(iif(quality = 2, num, 0))`,
      scrapNum: qty`sum(iif(quality = 3, num, 0))`,
      purchaseNum: qty`sum(awaited)`,
    },
    from: sql`(select matId, holder, spec1 spec1Id, spec2 spec2Id, quality, num, 0 awaited from stock
        where factoryId = ${books.who.factoryId} and matId ${anyOf(matIds)} and matType = 3 and num <> 0
        ${awaited ? sql`union all ${awaited}` : sql``}) cell
      join inventory on inventory.id = holder join style on style.id = matId
      left join style_skus sku on billId = matId and sku.spec1Id = cell.spec1Id and sku.spec2Id = cell.spec2Id`,
    where: [sql`(num <> 0 or awaited <> 0)`],
    filters: {invId: sql`holder`},
    group: sql`matId, holder, cell.spec1Id, cell.spec2Id`,
    order: sql`matId, holder, ${byStyle}`,
  })

/** Defective garments that somebody has taken to repair them: sql`select … from ${it} and matId = …`. */
const takenToRepair = ({who}: Books, repairerId: number) =>
  sql`stock where factoryId = ${who.factoryId} and matType = 3 and quality = 2 and holder = ${repairerId}`

/**
 * The styles of which there is something, or of which `repairerId` has some, with how much; on request by warehouse, colour
 * and size.
 */
const stylesInStock = (isBySku: boolean) =>
  ({
    right: readers.garments,
    run(sent, books) {
      // "10" gives 2 and "11" gives 3; "0" or nothing gives 1, unless defectNumGt was sent, which
      // gives 2. For a repairer this isn't used, since takenToRepair is fixed to quality 2.
      const quality = qualityOf(sent)
      // A piece of SQL that names a table and ends inside its where clause. The queries below go
      // on with "and …", so whatever is put here must keep that shape.
      const there = sent.has('repairerId')
        ? takenToRepair(books, sent.id('repairerId'))
        : garmentsInStock(books, quality, sent.id('invId'))
      // What the screen calls matId is the id of the style, so it is renamed for listStyles. An
      // empty or zero matId is dropped and doesn't narrow the list.
      const {matId, ...asked} = sent.fields
      // A style counts as present if a single row isn't zero. With 5 of one size and -5 of another
      // it would be listed with a total of 0.
      const {rows, total} = listStyles(new Sent({...asked, ...(!!matId && {id: matId}), wrapper: true}), books, [
        sql`exists (select 1 from ${there} and matId = style.id and num <> 0)`,
      ])
      const ids = rows.map(row => row.id)
      // Summed just for the styles that listStyles answered; one without a sum is told as 0 below.
      const sums = books.db.all(sql`select matId, sum(num) num from ${there} and matId ${anyOf(ids)} group by matId`)
      const nums = new Map(sums.map(row => [row.matId, row.num as number]))
      const {invId} = sent.fields
      // Just the warehouse is passed on, so the other fields, which were asked of the styles,
      // don't reach the SKU report. No awaited garments are given either, so purchaseNum adds up
      // zeros.
      const skus = isBySku ? garmentStock(new Sent({invId}), books, ids).rows : []
      const skusOf = Map.groupBy(skus, sku => sku.matId)
      // The colours and sizes that really lie there. They go to styleInfos as `also`, beside those
      // the style itself names.
      const cells = books.db.all<Cell & {matId: number}>(sql`select distinct matId, spec1 spec1Id, spec2 spec2Id
      from ${there} and matId ${anyOf(ids)} and num <> 0`)
      const lying = Map.groupBy(cells, cell => cell.matId)
      // The result is read by place further down, so the styles must be passed in the same order
      // as rows. Filtering or sorting either one in between would give styles the colours of
      // others.
      const specs = styleInfos(
        books,
        ids.map(styleId => ({styleId, also: lying.get(styleId)})),
      )
      // totalNum follows the asked quality or repairer, while skuRealTimes comes from garmentStock
      // and tells good, defective and scrapped garments side by side. The two needn't add up to
      // the same number.
      return {
        total,
        rows: rows.map(({qzCaption, ...row}, place) => ({
          ...row,
          // Also those in which it no longer comes, as long as some lie there.
          spec1Ids: specs[place]?.spec1Ids,
          spec2Ids: specs[place]?.spec2Ids,
          matId: row.id,
          matCode: row.code ?? '',
          matName: row.name,
          spec1Names: specs[place]?.spec1Names,
          spec2Names: specs[place]?.spec2Names,
          totalNum: fromInt(nums.get(row.id) ?? 0, 4),
          ...(isBySku && {
            skuRealTimes: (skusOf.get(row.id) ?? []).map(sku => ({...sku, invName: sku.qzCaption?.invId})),
          }),
          qzCaption,
        })),
      }
    },
  }) satisfies SignedIn

/**
 * takenToRepair brings a where clause of its own, so it is wrapped in a select before the report
 * adds its conditions. Just rows above zero are told, and the number goes out as defectNum.
 */
const underRepair = (sent: Sent, books: Books) =>
  report(books, sent, {
    columns: {
      matId: sql`matId`,
      spec1Id: idOf('dict')`spec1`,
      spec2Id: idOf('dict')`spec2`,
      defectNum: qty`num`,
    },
    from: sql`(select * from ${takenToRepair(books, sent.id('repairerId'))})`,
    where: [sql`num > 0`, sql`matId ${anyOf(matIdsOf(sent))}`],
    order: sql`matId, spec1, spec2`,
  })

/** Where awaited garments will go: the warehouse that was asked for, else the usual one. */
const takerOf = (sent: Sent, books: Books) =>
  sent.id('invId') || (usualWarehouse(books, 'garmentPurBill', warehouses[3].typeId) ?? 0)

/**
 * Taken from the report itself, so a column added to garmentStock appears here too.
 */
type Stocked = ReturnType<typeof garmentStock>['rows'][number]
/** Of what is under repair nobody asks where it lies. */
type GarmentRow = Pick<Stocked, 'matId' | 'spec1Id' | 'spec2Id' | 'defectNum' | 'qzCaption'> & Partial<Stocked>

/**
 * One object serves two operation names, so a change here reaches both.
 */
const garments = {
  right: readers.garments,
  // The presence of repairerId decides which report runs. Otherwise awaited garments are joined to
  // the stock rows by union all, so a size with 0 in stock and 20 on order still gets a row. Stock
  // and awaited rows are both asked with matIdsOf, so they cover the same styles.
  run: (sent, books): {rows: GarmentRow[]; total: number} =>
    sent.has('repairerId')
      ? underRepair(sent, books)
      : garmentStock(sent, books, matIdsOf(sent), awaitedGarments(books, matIdsOf(sent), takerOf(sent, books))),
} satisfies SignedIn

/**
 * The two SKU operations for styles are built alike, with skuRealTimes in each row;
 * listByMatProduct leaves that out.
 */
export const stockOperations = {
  'qz-fact-erp-inv-fabricInvSkuRealTime': materialStock('fabric'),
  'qz-fact-erp-inv-accessoriesInvSkuRealTime': materialStock('accessories'),
  'qz-fact-erp-inv-pro-fact-invSkuRealTime-getFabricInvNum': materialHeld('fabric'),
  'qz-fact-erp-inv-pro-fact-invSkuRealTime-getAccessoriesInvNum': materialHeld('accessories'),
  'qz-fact-erp-inv-matProductInvSkuRealTime': garments,
  'qz-fact-erp-inv-listFullForMatProduct': garments,
  'qz-fact-erp-inv-real-time-listByMatProduct': stylesInStock(false),
  'qz-fact-erp-inv-real-time-listSkuByMatProduct': stylesInStock(true),
  'qz-fact-erp-inv-real-time-getSkuByMatProduct': stylesInStock(true),
} satisfies Operations
