/** The copy of the dictionaries in the phone. */
export const dbOperations = {syncData: 'qz-fact-erp-facade-client-sync-data'} as const
