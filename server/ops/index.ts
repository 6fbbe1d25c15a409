import type {Operations} from '../operation'
import {accountOperations} from './accounts'
import {columnRightOperations} from './columnRights'
import {companyOperations} from './company'
import {dictionaryOperations} from './dictionaries'
import {fabricPurchaseOperations} from './fabricPurchase'
import {homeOperations} from './home'
import {orderDemandOperations} from './orderDemands'
import {organisationOperations} from './organisation'
import {parameterOperations} from './parameters'
import {partnerOperations} from './partners'
import {payableOperations} from './payables'
import {planStockOperations} from './planStock'
import {planOperations} from './plans'
import {printingOperations} from './printing'
import {processOperations} from './processes'
import {roleOperations} from './roles'
import {signInOperations} from './signIn'
import {sizeGroupOperations} from './sizeGroups'
import {styleOperations} from './styles'

const tables: Operations[] = [
  signInOperations,
  columnRightOperations,
  roleOperations,
  organisationOperations,
  partnerOperations,
  dictionaryOperations,
  sizeGroupOperations,
  processOperations,
  fabricPurchaseOperations,
  payableOperations,
  accountOperations,
  companyOperations,
  homeOperations,
  orderDemandOperations,
  parameterOperations,
  planOperations,
  planStockOperations,
  styleOperations,
  printingOperations,
]

/** All that this server can do. An operation may stand in one table only. */
export const operations: Operations = {}
for (const table of tables)
  for (const [key, operation] of Object.entries(table)) {
    if (Object.hasOwn(operations, key)) throw new Error(`${key} is built twice`)
    Object.assign(operations, {[key]: operation})
  }
