import {DictCodes} from '@/core/enums'
import type {Books} from '../../store/books'
import {namesOf} from '../../store/captions'
import {int, pieces, ref, text, time} from '../../store/fields'
import {type RecordOf, record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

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

type Cell = {spec1Id: number; spec2Id: number}

const isMadeBy = ({localSpec1Id, localSpec2Id}: Demand, cells: Cell[]) =>
  cells.some(({spec1Id, spec2Id}) => spec1Id === localSpec1Id && spec2Id === localSpec2Id)

/** What clients have ordered is made by this production record, in these colours and sizes. */
export function takeDemands(books: Books, ids: number[], recordId: number, productId: number) {
  const cells = books.lines('planRecord', 'details', recordId)
  for (const id of ids) {
    const demand = books.find('orderDemand', id)
    const {flag, localSpuId, recordId: takenBy} = demand
    if (flag && takenBy === recordId) continue
    if (flag) throw new Refusal('有订单已经下过生产计划，请刷新后再试', 'stale')
    if (!localSpuId) throw new Refusal('有订单还没有关联款号，请先关联')
    if (localSpuId !== productId) throw new Refusal('订单不是这个款号的')
    if (!isMadeBy(demand, cells)) {
      const names = namesOf(books.db, 'dict', [demand.localSpec1Id ?? 0, demand.localSpec2Id ?? 0])
      throw new Refusal(`订单里的${[...names.values()].join(' ')}没有填写数量，请核对`, 'stale')
    }
    books.change('orderDemand', id, {flag: 1, recordId})
  }
}

/** They wait again when the record is void. */
export function freeDemands(books: Books, recordId: number) {
  for (const demand of books.where('orderDemand', {recordId}))
    books.change('orderDemand', demand.id, {flag: 0, recordId: 0})
}

/**
 * They wait while an edited record doesn't make what they are for. Once it does again it has them back, unless another has
 * taken them meanwhile.
 */
export function keepDemands(books: Books, recordId: number, productId: number, cells: Cell[]) {
  for (const demand of books.where('orderDemand', {recordId})) {
    const flag = demand.localSpuId === productId && isMadeBy(demand, cells) ? 1 : 0
    if (flag !== demand.flag) books.change('orderDemand', demand.id, {flag})
  }
}
