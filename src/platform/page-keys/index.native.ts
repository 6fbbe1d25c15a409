/** A phone's keyboard has no such keys. */
export const followPageKeys = () => () => {}
