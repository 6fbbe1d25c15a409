import type {Operations} from '../../operation'
import {columnRightOperations} from './columnRights'
import {companyOperations} from './company'
import {parameterOperations} from './parameters'

export const mineArea = [columnRightOperations, companyOperations, parameterOperations] satisfies Operations[]
