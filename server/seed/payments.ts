import {today} from '../time'
import type {Example} from './example'

const payments = [
  {supplier: '张家港润丰毛纺', daysAgo: 12, totalMoney: 20000, remark: '首付'},
  {supplier: '绍兴柯桥锦绣纺织', daysAgo: 4, totalMoney: 21190, favorMoney: 6, remark: '抹零'},
]

/** Part of what the fabrics cost: some bills are settled, some still open. */
export function supplierPayments({save, id}: Example) {
  for (const {supplier, daysAgo, ...amounts} of payments)
    save('qz-fact-erp-fin-provider-pay-bill-saveFull', {
      mainBean: {
        traderId: id('provider', supplier),
        acctId: id('finAccount', '基本户'),
        billTime: today(-daysAgo),
        ...amounts,
      },
    })
}
