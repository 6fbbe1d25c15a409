import {inUnits, sumsOf} from '@/core/material/byUnit'

/** For a list's card: "100米 20千克". Metres and kilograms add up to nothing, and 3.5 packs are more than 180 buttons. */
export const totalText = (lines: {unit: string; num: number}[] = []) => inUnits(sumsOf(lines, ({unit}) => unit))
