/** Types of dictionary entries that only the server names: colour cards and the colour numbers on them. */
export const colorCardType = '13001'
export const colorNumberType = '13002'
