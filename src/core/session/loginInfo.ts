/** Who is signed in, as the server tells it at login and at the session check. Kept whole: the server may send more. */
export type LoginInfo = {
  mobile?: string
  userId?: number | string
  userName?: string
  /** The staff number. */
  loginName?: string
  sessionId?: string
  /** The enterprise: part of every picture's address. */
  epid?: string
  /** The factory: owner of its business parameters. */
  unitId?: string
  /** The account's number. */
  uniCode?: string
  /** The client number that users tell the support. */
  partialCode?: string
  tenantName?: string
  roleIds?: number | string
  /** A comma list; "gm" is a general manager. */
  roleCodes?: string
  roleNames?: string
  depName?: string
  /** 1: the account with which app stores try the app. */
  isAuthAccount?: number
  sn?: string
  shopDetailsMessage?: {logoUrl?: string}
}
