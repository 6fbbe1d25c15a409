import {isFarMore} from '@/core/doubts'
import {skuKey} from '@/core/material/skuLine'
import type {Material} from '../../fixed/goods'
import {billTable, type GoodsLine, isSameSku, matIdOf, orderTable, skuOf} from '../../kinds/purchase/goods'
import {areInOtherUnit} from '../../kinds/purchase/order'
import {isSentBack} from '../../kinds/purchase/purchaseIn'
import {awaited} from '../../ledger/purchases'
import {invoices} from '../../ledger/settlement'
import type {Books} from '../../store/books'
import {name, sql} from '../../store/db'
import type {ListsOf, RecordOf} from '../../store/kind'
import {nameOfAny} from '../../store/names'
import {fromInt, inYuan, sum} from '../../store/num'
import {lineOfEach, Question} from '../../store/refusal'

type Bill = RecordOf<'fabricPurBill'>
type Line = ListsOf<'fabricPurBill'>['details'][number]
type Entered = {bill: Bill; lines: Line[]}

const entered = (books: Books, material: Material, id: number): Entered => ({
  bill: books.find(billTable(material), id),
  lines: books.lines(billTable(material), 'details', id),
})

/** "ab 12" is AB12, also where a Chinese keyboard wrote it in wide letters. */
const plain = (billNo?: string | null) => (billNo ?? '').normalize('NFKC').replace(/\s/g, '').toUpperCase()

/**
 * One delivery that is entered twice is owed twice. Whoever saves is asked about the number of his supplier's that a bill
 * has already, about goods for which an order still waits, and about those that came in that day, unless he was: `sure`
 * says about what. An older app sends none, and couldn't ask. `save` answers the purchase-ins that it has made of one
 * delivery; `id` is one that it changes. With `hasOrdered` it has made their orders, too.
 */
export function unlessTwice<T>(
  {material, id, hasOrdered = false}: {material: Material; id?: number; hasOrdered?: boolean},
  books: Books,
  save: () => {answer: T; billIds: number[]},
): T {
  if (!books.sure) return save().answer
  const before = id ? entered(books, material, id) : undefined
  const {answer, billIds} = save()
  const known = new Set([...books.sure, ...billIds])
  for (const billId of billIds) {
    const now = entered(books, material, billId)
    const old = before?.bill.providerId === now.bill.providerId ? before : undefined
    askAboutNumber(now, {material, old, known, hasOrdered}, books)
    askAboutOrders(now, {material, old, known}, books)
    if (!id) askAboutSame(now, {material, known}, books)
  }
  return answer
}

type Known = {material: Material; old?: Entered; known: ReadonlySet<number>; hasOrdered?: boolean}

/**
 * One delivery may bring fabric and accessories, each on a bill of its own, and what several orders await; what goes back
 * may name what came.
 */
function askAboutNumber({bill}: Entered, {material, old, known, hasOrdered}: Known, books: Books) {
  const number = plain(bill.partnerBillNo)
  if (!number || number === plain(old?.bill.partnerBillNo)) return
  // Of thousands of bills only those are read that may be meant: only wide and Chinese signs need a closer look.
  const isNear = sql`(upper(replace(partnerBillNo, ' ', '')) = ${number} or partnerBillNo glob '*[^ -~]*')`
  const others = books.db.all<Named>(sql`select *, traded totalSum from ${invoices}
    where factoryId = ${books.who.factoryId} and owner = ${bill.providerId} and type = ${books.bill(bill.id).type}
      and flag > 0 and ${isNear} order by id desc`)
  const servesAnother = ({id}: Named) => {
    const {relBillId} = books.find(billTable(material), id)
    return !hasOrdered && !!relBillId && !!bill.relBillId && relBillId !== bill.relBillId
  }
  const same = others.filter(
    other => !known.has(other.id) && plain(other.partnerBillNo) === number && !servesAnother(other),
  )
  askAbout(`供应商单号“${bill.partnerBillNo}”已经录入过：`, same)
}

type Named = Pick<Bill, 'id' | 'billNo' | 'billTime' | 'totalSum' | 'partnerBillNo'>

function askAbout(message: string, bills: Named[]) {
  const [first] = bills
  if (!first) return
  const named = bills
    .slice(0, 3)
    .map(({billNo, billTime, totalSum}) => `${billNo}（${billTime.slice(0, 10)}，${inYuan(totalSum)}）`)
  throw new Question([message, ...named].join('\n'), {
    ids: bills.map(({id}) => id),
    first: {id: first.id, billNo: first.billNo, type: 'bill'},
  })
}

/** A colleague may have received it by its order, which then waits no more. Two numbers are two deliveries. */
function askAboutSame({bill, lines}: Entered, {material, known}: Known, books: Books) {
  if (bill.relBillId || isSentBack(bill)) return
  const {providerId, purTime} = bill
  const ofDay = books.where(billTable(material), {providerId, purTime, flag: 1})
  const same = ofDay.toReversed().filter(({id, partnerBillNo}) => {
    if (known.has(id) || (plain(partnerBillNo) && plain(bill.partnerBillNo))) return false
    const came = books.lines(billTable(material), 'details', id)
    return lines.every(line =>
      came.some(other => other.originalNum === line.originalNum && isSameSku(material, other, line)),
    )
  })
  askAbout(`这些货${purTime}已经按同样的数量入库过：`, same)
}

type Sku = Omit<ReturnType<typeof skuOf>, 'matType'>
/** As the app has it. */
const keyOf = ({matId, spec1, spec2}: Sku) => skuKey({matId, spec1Id: spec1 ?? 0, spec2Id: spec2 ?? 0})

/** What comes in without its order is awaited for good, and received a second time. */
function askAboutOrders({bill, lines}: Entered, {material, old, known}: Known, books: Books) {
  if (bill.relBillId || isSentBack(bill)) return
  const isIn =
    (some: GoodsLine[] = []) =>
    (line: GoodsLine) =>
      some.some(other => isSameSku(material, other, line))
  const wasThere = isIn(old?.lines)
  const added = lines.filter(line => line.num > 0 && !wasThere(line))
  if (!added.length) return
  const open = books.db.all<Sku & {id: number; billNo: string; num: number}>(
    sql`select open.*, orders.billNo from ${awaited(
      books,
      material,
      added.map(line => matIdOf(material, line)),
    )} open join ${name(orderTable(material))} orders on orders.id = open.id
    where orders.providerId = ${bill.providerId} order by open.id`,
  )
  const waits = open.flatMap(row => {
    const line = added.find(line => keyOf(skuOf(material, line)) === keyOf(row))
    return line && !known.has(row.id) ? {...row, line} : []
  })
  // What was ordered in a unit that no longer counts can't be received by its order.
  const canCome = ({id}: {id: number}) =>
    !areInOtherUnit(books, material, books.lines(orderTable(material), 'details', id).filter(isIn(added)))
  const expected = waits.filter(canCome)
  // The few metres that never came of an old order are not what arrives now: its receipt would ask about that, too.
  const isMeant = ({line}: {line: Line}) => {
    const comes = added.filter(other => isSameSku(material, other, line)).map(({originalNum}) => originalNum)
    return !isFarMore(sum(comes), sum(expected.flatMap(open => (open.line === line ? open.num : []))))
  }
  const all = expected.filter(isMeant)
  const [first] = all
  if (!first) return
  const own = all.filter(({id}) => id === first.id)
  const goods = [...Map.groupBy(own, ({line}) => line)]
  const named = lineOfEach(goods, ([{id, originalNumUnitId}, rows]) => {
    const unit = originalNumUnitId ? nameOfAny(books.db, originalNumUnitId) : ''
    return `${nameOfAny(books.db, id)} 待入${fromInt(sum(rows.map(({num}) => num)), 4)}${unit}`
  })
  throw new Question([`订货单${first.billNo}还在等这些货，从订货单入库才不会重复：`, ...named].join('\n'), {
    ids: all.map(({id}) => id),
    first: {
      id: first.id,
      billNo: first.billNo,
      type: 'order',
      skus: own.map(keyOf),
    },
  })
}
