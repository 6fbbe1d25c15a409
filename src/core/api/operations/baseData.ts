import {reads} from './reads'

/** Fixed code lists and the stock summary. */
export const baseDataOperations = {
  ...reads({
    fetchDirectCodes: 'qz-fact-erp-direct-codes',
    invInfo: 'qz-fact-erp-inv-invRealTimeSum',
  }),
} as const
