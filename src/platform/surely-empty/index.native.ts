/** A phone has to look: nothing is sure at once. */
export const surelyEmpty = (_key: string) => false
