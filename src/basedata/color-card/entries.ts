import type {Answered} from '@/core/api'
import {hexColorIn} from '@/core/material/specs'

/** A supplier's card of fabric colours. */
export type ColorCard = Answered<'dict'>

/** One colour of a card: `codeName` is the supplier's code for it, `flag` is 1 where the card offers it. */
export type ColorNumber = Answered<'dict'>

export const [colorCardType, colorNumberType] = [13001, 13002]

export const hexColorOf = ({props}: ColorNumber) => hexColorIn(props)
