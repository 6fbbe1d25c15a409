import {cellKey} from '@/core/cell'
import {DictCodes} from '@/core/enums'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {sql} from '../../store/db'
import {idsIn, int, pieces, ref, text, time} from '../../store/fields'
import {type RecordOf, record} from '../../store/kind'
import {fromInt, sum} from '../../store/num'
import {lineOfEach, Question, Refusal} from '../../store/refusal'
import {insert, newId, update} from '../../store/write'

/** What a client's shop has ordered of one colour and size. It waits until a plan makes it. */
export const orderDemand = record({
  title: '款式订单',
  fields: {
    clientId: ref('client', {need: '客户'}),
    num: pieces({need: '数量'}),
    partnerOrderDate: time({title: '下单时间', order: true}),
    /** The shop's own names, and the line of its order. */
    partnerOrderDetailId: text({search: true}),
    partnerSpuCode: text({search: true}),
    partnerSpuName: text({search: true}),
    partnerSpec1Name: text(),
    partnerSpec2Name: text(),
    /** The factory's style, colour and size; empty until somebody has said which these are. */
    localSpuId: ref('style', {title: '款号', specs: ['localSpec1Id', 'localSpec2Id']}),
    localSpec1Id: ref('dict', {of: DictCodes.Color, title: '颜色', retired: true}),
    localSpec2Id: ref('dict', {of: DictCodes.Size, title: '尺码', retired: true}),
    /**
     * The production record that has taken it, or would again: it waits while that doesn't make it. No `ref`: it doesn't
     * keep that from being made void.
     */
    recordId: int({computed: true}),
    /** Those that had it before: one that makes it again has it back, unless another does. */
    leftBy: text({computed: true, hidden: true}),
    /** What a record didn't make of that one. */
    restOf: int({computed: true, hidden: true}),
  },
  flags: {0: '未下单', 1: '已下单'},
})

orderDemand.rules = {
  work(demand, _lines, books, old) {
    if (old) return
    demand.flag = 0
    if (!demand.localSpuId) Object.assign(demand, knownGoods(demand, books))
  },
}

type Demand = RecordOf<'orderDemand'>

/** What the client has called by the same names before. */
function knownGoods({clientId, partnerSpuCode, partnerSpec1Name, partnerSpec2Name}: Demand, books: Books) {
  if (!partnerSpuCode) return
  const alike = books.where('orderDemand', {clientId, partnerSpuCode, partnerSpec1Name, partnerSpec2Name})
  const known = alike.findLast(demand => demand.localSpuId && books.find('style', demand.localSpuId).flag > 0)
  return known && {localSpuId: known.localSpuId, localSpec1Id: known.localSpec1Id, localSpec2Id: known.localSpec2Id}
}

type Cell = {spec1Id: number; spec2Id: number; num: number}
const cellOf = ({localSpec1Id, localSpec2Id}: Demand) => cellKey(localSpec1Id, localSpec2Id)

/** What becomes of pieces that clients have ordered and a record doesn't make: they wait, nobody makes them, or who saves is asked. */
export type Rest = 'waits' | 'dropped' | 'asks'

type Taking = {recordId: number; productId: number; before: Cell[]; rest: Rest}

/**
 * What clients have ordered is made by a production record: `ids` from now on, and what it had before. What an edited record
 * no longer makes waits. Once it does again it has that back, unless another has taken it meanwhile.
 */
export function takeDemands(books: Books, ids: number[], {recordId, productId, before, rest}: Taking) {
  const numsOf = (cells: Cell[]) => new Map(cells.map(cell => [cellKey(cell.spec1Id, cell.spec2Id), cell.num]))
  const [made, had] = [numsOf(books.lines('planRecord', 'details', recordId)), numsOf(before)]
  const added = new Set(ids.filter(id => take(books, id, {recordId, productId, made})))
  const isRaised = (cell: string) => (made.get(cell) ?? 0) > (had.get(cell) ?? 0)
  // What it had is its own again once it makes more, also after another had taken that for a while.
  for (const demand of books.where('orderDemand', {flag: 0, localSpuId: productId}))
    if (idsIn(demand.leftBy).includes(recordId) && isRaised(cellOf(demand))) give(books, demand, recordId)
  const own = books.where('orderDemand', {recordId, localSpuId: productId})
  const short: Short[] = []
  for (const [cell, demands] of Map.groupBy(own, cellOf)) {
    const num = made.get(cell) ?? 0
    const isTaken = ({id, flag}: Demand) => flag > 0 || added.has(id)
    const taken = demands.filter(isTaken)
    const ordered = sum(taken.map(demand => demand.num))
    const isFewer = num > 0 && num < ordered
    // That some aren't made was decided before.
    if (isFewer && num >= (had.get(cell) ?? 0) && !taken.some(({id}) => added.has(id))) continue
    if (isFewer && rest === 'asks') short.push({demands: taken, num, ordered})
    else
      fill(
        books,
        [...taken, ...demands.filter(demand => !isTaken(demand))],
        isFewer && rest === 'dropped' ? ordered : num,
      )
  }
  if (short.length) askAboutRest(books, short)
}

/** Answers whether it is new to the record. */
function take(books: Books, id: number, {recordId, productId, made}: Omit<Taking, 'before' | 'rest'> & {made: Nums}) {
  const demand = books.find('orderDemand', id)
  const {flag, localSpuId, recordId: takenBy} = demand
  if (flag && takenBy === recordId) return false
  if (flag) throw new Refusal('有订单已经下过生产计划，请刷新后再试', 'stale')
  if (!localSpuId) throw new Refusal('有订单还没有关联款号，请先关联')
  if (localSpuId !== productId) throw new Refusal('订单不是这个款号的')
  if (!made.get(cellOf(demand))) throw new Refusal(`订单里的${goodsOf(books, demand)}没有填写数量，请核对`, 'stale')
  give(books, demand, recordId)
  return true
}

function give(books: Books, {id, recordId: before, leftBy}: Demand, recordId: number) {
  const others = new Set([...idsIn(leftBy), before ?? 0])
  for (const none of [0, recordId]) others.delete(none)
  books.change('orderDemand', id, {recordId, leftBy: [...others].join()})
}

type Nums = ReadonlyMap<string, number>

const goodsOf = ({db}: Books, {localSpec1Id, localSpec2Id}: Demand) =>
  [...namesOf(db, 'dict', [localSpec1Id ?? 0, localSpec2Id ?? 0]).values()].join(' ')

/** What waits of an order is part of it again, as long as nobody else has taken it, nor said that other goods are meant. */
function joined({db}: Books, demands: Demand[]): Demand[] {
  const all = new Map(demands.map(demand => [demand.id, demand]))
  for (const rest of demands.toSorted((a, b) => b.id - a.id)) {
    const {id, flag, restOf, localSpuId} = rest
    const whole = all.get(restOf)
    if (flag || !whole || whole.localSpuId !== localSpuId || cellOf(whole) !== cellOf(rest)) continue
    whole.num += rest.num
    update(db, 'orderDemand', {id: whole.id, num: whole.num})
    db.run(sql`update orderDemand set restOf = ${whole.id} where restOf = ${id}`)
    db.run(sql`delete from orderDemand where id = ${id}`)
    all.delete(id)
  }
  return [...all.values()]
}

/** The first ones are made, as far as so many pieces go. What is left of one waits by itself. */
function fill(books: Books, demands: Demand[], num: number) {
  let left = num
  for (const demand of joined(books, demands)) {
    const part = Math.min(demand.num, left)
    left -= part
    if (part && part < demand.num) {
      const id = newId(books.db)
      // Lists know each by the line of the shop's order.
      const partnerOrderDetailId = `${demand.partnerOrderDetailId ?? demand.id}-${id}`
      const rest = {restOf: demand.id, num: demand.num - part, partnerOrderDetailId}
      insert(books.db, 'orderDemand', {...demand, id, ver: 1, flag: 0, ...rest})
      books.change('orderDemand', demand.id, {flag: 1, num: part})
    } else if (demand.flag !== (part ? 1 : 0)) books.change('orderDemand', demand.id, {flag: part ? 1 : 0})
  }
}

type Short = {demands: Demand[]; num: number; ordered: number}

function askAboutRest(books: Books, short: Short[]): never {
  const demands = short.flatMap(({demands}) => demands)
  const [first] = demands as [Demand]
  const named = lineOfEach(
    short,
    ({demands, num, ordered}) =>
      `${goodsOf(books, demands[0] as Demand)} 订${fromInt(ordered, 4)}，只做${fromInt(num, 4)}`,
  )
  const rest = fromInt(sum(short.map(({num, ordered}) => ordered - num)), 4)
  throw new Question([...named, `客户订的其余${rest}件怎么办？`].join('\n'), {
    ids: demands.map(({id}) => id),
    first: {id: first.id, billNo: first.partnerOrderDetailId ?? '', type: 'demand'},
    choices: [
      {title: '留在待下单', answer: {restWaits: 1}},
      {title: '不再生产', answer: {restWaits: 0}},
    ],
  })
}

/** Who is newly chosen must be enabled. Whoever has ordered the style before he was disabled gets it all the same. */
export function refuseDisabledClient(books: Books, clientId: number | null, productId: number) {
  if (!clientId) return
  const client = books.find('client', clientId)
  if (client.flag > 0 || books.where('orderDemand', {clientId, localSpuId: productId, flag: 0})[0]) return
  throw new Refusal(`“${client.name}”已停用，请先启用它，或重新选择客户`, 'disabled')
}

/** They wait again when the record is void. */
export function freeDemands(books: Books, recordId: number) {
  for (const demand of joined(books, books.where('orderDemand', {recordId})))
    books.change('orderDemand', demand.id, {flag: 0, recordId: 0})
}
