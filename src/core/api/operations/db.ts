import {reads} from './reads'

/** The copy of the dictionaries in the phone. */
export const dbOperations = {
  ...reads({
    syncData: 'qz-fact-erp-facade-client-sync-data',
  }),
} as const
