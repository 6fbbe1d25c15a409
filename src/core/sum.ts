import {numberUtil} from '@/core/numberUtil'

/** Exact. Whole numbers need no decimals, and are nearly all there is; what is no number yet counts as nothing. */
export const sum = (quantities: readonly (string | number | undefined | null)[]) =>
  quantities.reduce<number>((total, text) => {
    const quantity = Number(text || 0)
    if (Number.isSafeInteger(total + quantity) && Number.isInteger(quantity)) return total + quantity
    return Number.isFinite(quantity) ? numberUtil.plus(total, quantity) : total
  }, 0)
