import {DefaultTheme} from '@/component/basics/theme'
import {Txt, type TxtProps} from '@/component/basics/txt'
import {numberUtil} from '@/core/numberUtil'

/** A bill whose due date is near or past, as the server lists it. */
export type OverdueBill = {
  bizTypeName?: string
  billNo?: string
  /** Days until it is due; negative when it is late. */
  surplusDays?: number | string
  totalNum?: number | string
  /** Where it is counted in several units: "100米 20千克". */
  totalText?: string
}

type Phrase = {before: string; red: string; after: string}

/** 已到期3天, 今天到期 or 5天后到期: the part in the middle is red. */
export function duePhrase(surplusDays?: number | string): Phrase {
  const days = numberUtil.isNumber(surplusDays) ? Math.trunc(Number(surplusDays)) : 0
  if (days < 0) return {before: '已到期', red: String(-days), after: '天'}
  if (days === 0) return {before: '', red: '今天', after: '到期'}
  return {before: '', red: String(days), after: '天后到期'}
}

export function DuePhrase({days, ...text}: TxtProps & {days?: number | string}) {
  const {before, red, after} = duePhrase(days)
  return (
    <Txt {...text}>
      {before}
      <Txt {...text} figures color={DefaultTheme.colors.redColor}>
        {red}
      </Txt>
      {after}
    </Txt>
  )
}
