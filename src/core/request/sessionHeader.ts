/** Where the session stands in a request that has no body: an address is written into logs on the way. */
export const sessionHeader = 'x-session-id'
