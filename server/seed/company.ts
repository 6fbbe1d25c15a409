import {sql} from '../store/db'
import type {Example} from './example'

/** Its name, that it works with cloth and yarn, and that it needn't tell of each process before garments come in. */
export function company({ask, house}: Example) {
  ask('qz-fact-erp-company-info-save', {jsonParam: {companyName: '南口制衣厂'}})
  const ownerId = house.db.get(sql`select unitId from factory`)?.unitId
  const set = (code: string, val: string) =>
    ask('qz-fac-erp-config-param-saveOwnerVal', {
      jsonParam: {ownerKind: '7', data: [{code, domainKind: 'business', ownerId, val}]},
    })
  set('type_of_production_item', '3')
  set('process_plan_can_inv_by_unlimited', '1')
}
