import {hexColorIn} from '@/core/material/specs'

type Id = number | string

/** A supplier's card of fabric colours. */
export type ColorCard = {
  id: number
  codeValue: string
  codeName: string
  flag: number
  ver?: number
  providerId?: Id
  qzCaption?: {providerId?: string}
}

/** One colour of a card. */
export type ColorNumber = {
  id: number
  codeValue: string
  /** The supplier's code for it. */
  codeName: string
  /** 1 where the card offers it. */
  flag: number
  ver?: number
  /** JSON text. */
  props?: string
}

export const [colorCardType, colorNumberType] = [13001, 13002]

export const hexColorOf = ({props}: ColorNumber) => hexColorIn(props)
