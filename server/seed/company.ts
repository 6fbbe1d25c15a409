import {sql} from '../store/db'
import type {Example} from './example'

/** Its name, and that it works with cloth and yarn. */
export function company({ask, house}: Example) {
  ask('qz-fact-erp-company-info-save', {jsonParam: {companyName: '南口制衣厂'}})
  const ownerId = house.db.get(sql`select unitId from factory`)?.unitId
  ask('qz-fac-erp-config-param-saveOwnerVal', {
    jsonParam: {ownerKind: '7', data: [{code: 'type_of_production_item', domainKind: 'business', ownerId, val: '3'}]},
  })
}
