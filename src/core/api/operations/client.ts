import {reads} from './reads'

/** Clients. */
export const clientOperations = {
  ...reads({
    fetchClientList: 'qz-fact-erp-client-list',
    fetchClientDetail: 'qz-fact-erp-client-get',
  }),
  updateClient: 'qz-fact-erp-client-save',
  enableClient: 'qz-fact-erp-client-enable',
  disableClient: 'qz-fact-erp-client-disable',
} as const
