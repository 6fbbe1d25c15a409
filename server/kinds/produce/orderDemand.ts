import {DictCodes} from '@/core/enums'
import {int, qty, ref, text, time} from '../../store/fields'
import {record} from '../../store/kind'

/** What a client's shop has ordered of one colour and size. It waits until a plan makes it. */
export const orderDemand = record({
  title: '款式订单',
  fields: {
    clientId: ref('client', {need: '客户'}),
    num: qty({need: '数量'}),
    partnerOrderDate: time({title: '下单时间', order: true}),
    /** The shop's own names, and the line of its order. */
    partnerOrderDetailId: text({search: true}),
    partnerSpuCode: text({search: true}),
    partnerSpuName: text({search: true}),
    partnerSpec1Name: text(),
    partnerSpec2Name: text(),
    /** The factory's style, colour and size; empty until somebody has said which these are. */
    localSpuId: ref('style', {title: '款号'}),
    localSpec1Id: ref('dict', {of: DictCodes.Color, title: '颜色'}),
    localSpec2Id: ref('dict', {of: DictCodes.Size, title: '尺码'}),
    /** No `ref`: a demand doesn't keep its plan from being made void. */
    planId: int({computed: true}),
  },
  flags: {0: '未下单', 1: '已下单'},
})

orderDemand.rules = {
  work(demand, _lines, _books, old) {
    if (!old) demand.flag = 0
  },
}
