import {type Tone, toneOf} from '@/component/basics/tag'

/** A bill's state is grey, as "已作废" is, unless it says how it is meant. */
export type BillState = string | {text?: string; tone: Tone}

export const tagOf = (state?: BillState) => (typeof state === 'object' ? state : {text: state, tone: 'off' as const})

type Flagged = {flag?: number | string}

/** Some lists give the flag as text. */
export const isVoided = ({flag}: Flagged) => Number(flag) === -1

/** How a void one looks in some lists. */
export const faded = {opacity: 0.5}

/** What the mark of a bill says, as a rule. */
export const voidedMark = (bill: Flagged) => (isVoided(bill) ? '已作废' : undefined)

/** As the corner of a card shows it. */
export function markOf(state?: BillState) {
  const {text, tone} = tagOf(state)
  const {color, backgroundColor} = toneOf(tone)
  return text ? {text, contianerStyle: {backgroundColor}, textStyle: {color}} : undefined
}
