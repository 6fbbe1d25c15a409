import type {Operations} from '../../operation'
import {accountOperations} from './accounts'
import {payableOperations} from './payables'

export const financeArea: Operations[] = [accountOperations, payableOperations]
