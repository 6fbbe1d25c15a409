/*
 * Gathers the operations for column rights, company, parameters and shop link into one array.
 */
import type {Operations} from '../../request/operation'
import {columnRightOperations} from './columnRights'
import {companyOperations} from './company'
import {parameterOperations} from './parameters'
import {shopLinkOperations} from './shopLink'

export const mineArea = [
  columnRightOperations,
  companyOperations,
  parameterOperations,
  shopLinkOperations,
] satisfies Operations[]
