import {DictCodes} from '@/core/enums'
import type {Books} from '../../store/books'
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
    /** The production record that has taken it. No `ref`: it doesn't keep that from being made void. */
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

/** What clients have ordered is made by this production record. */
export function takeDemands(books: Books, ids: number[], recordId: number, productId: number) {
  for (const id of ids) {
    const {flag, localSpuId, recordId: takenBy} = books.find('orderDemand', id)
    if (takenBy === recordId) continue
    if (flag) throw new Refusal('有订单已经下过生产计划，请刷新后再试', 'stale')
    if (!localSpuId) throw new Refusal('有订单还没有关联款号，请先关联')
    if (localSpuId !== productId) throw new Refusal('订单不是这个款号的')
    books.change('orderDemand', id, {flag: 1, recordId})
  }
}

/** They wait again when the record is void. */
export function freeDemands(books: Books, recordId: number) {
  for (const {id} of books.where('orderDemand', {recordId})) books.change('orderDemand', id, {flag: 0, recordId: 0})
}
