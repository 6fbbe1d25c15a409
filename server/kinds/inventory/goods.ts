import {DictCodes} from '@/core/enums'
import {colorNumberType} from '../../fixed/dictTypes'
import {type MatType, warehouses} from '../../fixed/goods'
import type {StockMove} from '../../ledger/post'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {code, ref, text} from '../../store/fields'
import {fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {parameterValue} from '../basedata/parameter'

export const [fabric, accessories, garments] = [1, 2, 3] as const
export const goodsTypes = {[fabric]: '面料', [accessories]: '辅料', [garments]: '成衣'}

const typeIn = (header: Row) => header.matType as MatType
/** The warehouses for what the bill is about. */
export function fittingWarehouse(header: Row) {
  const fitting = warehouses[typeIn(header)]
  if (!fitting) throw new Refusal('没有这种货品类型')
  return fitting.typeId
}

/** Of a bill that may be about any of them. */
export const anyGoods = (...types: number[]) => ({[fabric]: types, [accessories]: types, [garments]: types})

/** One bill is about one kind of goods. */
export const matType = code(goodsTypes, {need: '货品类型'})

const specs = [colorNumberType, DictCodes.AccessoriesSpec, DictCodes.AccessoriesColor, DictCodes.Color, DictCodes.Size]
const spec = {of: specs, retired: true} as const

/** What is in stock goes out, and is counted, also when nobody buys it any more. */
export const goodsLine = {
  matId: ref('goods', {need: '货品', of: typeIn, specs: ['spec1Id', 'spec2Id'], retired: true, search: true}),
  /** Fabric: the colour number. Accessories: the measure, then the colour. Garments: the colour, then the size. */
  spec1Id: ref('dict', {title: '颜色或规格', ...spec}),
  spec2Id: ref('dict', {title: '尺码或颜色', ...spec}),
  batchNo: text({title: '批号'}),
}

type Line = {matId: number; spec1Id: number | null; spec2Id: number | null}

/** The same as the ledgers have it, without a batch: only warehouses keep those apart. */
export const skuOf = (
  {matType}: {matType: number},
  line: Line,
): Pick<StockMove, 'matType' | 'matId' | 'spec1' | 'spec2'> => ({
  matType: matType as MatType,
  matId: line.matId,
  spec1: line.spec1Id,
  spec2: line.spec2Id,
})

type Batched = {id: number; batchNo: string | null}

const hasBatches = (books: Books) => parameterValue(books, 'enable_fabric_batch_stock') === '1'

type Counted = {matId: number; spec1Id: number | null; batchNo: string | null}

/**
 * A phone that hasn't heard yet whether fabric is kept by batch counts one of them, which would be taken for all there
 * is, or all of them, which would be taken for what has none.
 */
export function refuseOtherCount(books: Books, holder: number, lines: Counted[]) {
  const areKept = hasBatches(books)
  for (const {matId, spec1Id, batchNo} of lines) {
    if (!areKept && batchNo && batchNo !== '0')
      throw new Refusal('面料库存已不分批次，请重新填写调整后的数量', 'no_stock')
    const isOne = areKept && batchNo === null
    const other =
      isOne &&
      books.db.get(sql`select batchNo from stock where factoryId = ${books.who.factoryId} and matId = ${matId}
        and spec1 = ${spec1Id ?? 0} and holder = ${holder} and batchNo <> '' and num <> 0`)
    if (other) throw new Refusal('面料库存分批次，请按批次填写调整后的数量，没有批次的填0', 'no_stock')
  }
}

/** A line gets a batch only while fabric is kept by them, and goes on having it. "0" is what screens show for none. */
export function keepBatches(books: Books, lines: Batched[], before: Batched[], isFabric: boolean) {
  const areKept = isFabric && hasBatches(books)
  const old = new Map(before.map(line => [line.id, line.batchNo]))
  const known = new Map(areKept ? batchesOf(books) : [])
  for (const line of lines) {
    const {batchNo} = line
    if (!areKept) line.batchNo = old.get(line.id) ?? null
    else if (batchNo === '0') line.batchNo = null
    else if (batchNo && batchNo !== old.get(line.id)) {
      const name = plain(batchNo)
      if (!known.has(name)) known.set(name, [batchNo.trim()])
      // Two that were told apart before stay so.
      const same = known.get(name) as string[]
      line.batchNo = same.includes(batchNo) ? batchNo : (same[0] as string)
    }
  }
}

/** "K1", "k1" and "K１" are one batch, written as it was first. */
const plain = (batchNo: string) => batchNo.normalize('NFKC').replace(/\s/g, '').toUpperCase()

const batchesOf = ({db, who}: Books): Map<string, string[]> =>
  db.recall(`batches ${who.factoryId}`, () => {
    const rows = db.all<{batchNo: string}>(sql`select distinct batchNo from stock
      where factoryId = ${who.factoryId} and batchNo <> '' order by batchNo`)
    return Map.groupBy(
      rows.map(({batchNo}) => batchNo),
      plain,
    )
  })

/** For bills that are never edited: what they take or bring is checked, and added up. */
export function countGoods(
  bill: {matType: number; totalNum: number | null},
  lines: (Batched & {num: number})[],
  books: Books,
) {
  const nums = lines.map(line => line.num)
  refuseHalves(bill, nums)
  keepBatches(books, lines, [], bill.matType === fabric)
  bill.totalNum = sum(nums)
}

/** Garments come in whole pieces. */
export function refuseHalves({matType}: {matType: number}, nums: number[]) {
  const half = matType === garments && nums.find(num => num % 10_000)
  if (half) throw new Refusal(`数量应为整数：${fromInt(half, 4)}`)
}
