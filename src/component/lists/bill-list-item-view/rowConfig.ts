import type {ReactNode} from 'react'
import type {StyleProp, TextStyle, ViewStyle} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {DateUtils} from '@/core/date'
import {type PathIn, valueAtPath} from '@/core/fieldPath'
import {inGroups, numberUtil, yuan} from '@/core/numberUtil'

/** How one value of a line looks. */
export type BillRowEntry = {
  title?: string
  type?: string
  /** The value is a time, shown so: "YYYY-MM-DD HH:mm". */
  dateFormat?: string
  valuePrefix?: string
  /** The value's unit. */
  unit?: string
  titleStyle?: StyleProp<TextStyle>
  valueStyle?: StyleProp<TextStyle>
  /** Of an entry: counts only where the entries stand side by side. */
  hidden?: boolean
}

/** One line of a card. */
export type BillRowConfig<R = any> = Omit<BillRowEntry, 'title' | 'type'> & {
  type: 'billno' | 'normal' | 'boldValue' | 'custome' | 'header' | 'bottom'
  /** Of a line with several values: one entry for each. */
  title?: string | BillRowEntry[]
  /** Where the value stands in the record (`qzCaption.providerId`); for several values a list, by place. */
  key?: PathIn<R> | PathIn<R>[]
  /** Each value behind its own title, in place of all titles before all values. */
  seperate?: boolean
  contianerStyle?: StyleProp<ViewStyle>
  /** Before the value, among the facts of a detail. */
  icon?: ReactNode
  /** At the right of a heading or a bill's number; the whole of a "custome" line that its caller draws at once. */
  children?: ReactNode
}

/** A value of a line, ready to be drawn. */
export type ShownEntry = BillRowEntry & {
  value: string
  /** As the record has it, without prefix or format: what is copied of a bill's number. */
  raw: string
}

/** Nothing is owed: also where money is red. */
const nothing = {color: DefaultTheme.colors.tertiaryInfoColor}
const bold = {fontWeight: '600', color: DefaultTheme.colors.primaryInfoColor} as const

/** A line of a card with what it shows of the record. */
export type ShownLine = {row: BillRowConfig; entries: ShownEntry[]}

/** What a record shows of itself. A name with nothing behind it says nothing: it is left out. */
export const linesOf = (rows: readonly BillRowConfig[], data: unknown) =>
  rows
    .filter(({hidden}) => !hidden)
    .flatMap((row): ShownLine[] => {
      const entries = entriesOf(row, data)
      if (row.type === 'custome' || row.type === 'header') return [{row, entries}]
      const known = entries.filter(({raw}) => raw !== '')
      return known.length || row.type === 'bottom' ? [{row, entries: known}] : []
    })

/** The values of a line, read from the record. */
function entriesOf(row: BillRowConfig, data: unknown): ShownEntry[] {
  const {title, key = ''} = row
  const entries = typeof title === 'object' ? title : [onlyEntry(row, title)]
  const paths = typeof key === 'object' ? key : [key]
  return entries.map((entry, place) => {
    const value = valueAtPath(data, paths[place] ?? '') ?? ''
    const isNothing = isMoney(entry) && Number(value) === 0
    const valueStyle = isNothing ? [entry.valueStyle, nothing] : entry.valueStyle
    return {...entry, valueStyle, value: textOf(entry, value), raw: String(value)}
  })
}

/** A "boldValue" line is bold and black whatever its style says; the entries of a list have their own last word. */
const onlyEntry = (row: BillRowConfig, title?: string): BillRowEntry => ({
  ...row,
  title,
  valueStyle: row.type === 'boldValue' ? [row.valueStyle, bold] : row.valueStyle,
})

const isMoney = ({valuePrefix}: BillRowEntry) => !!valuePrefix?.startsWith('¥')

function textOf(entry: BillRowEntry, value: any): string {
  const {dateFormat, valuePrefix = '', unit} = entry
  if (isMoney(entry) && numberUtil.isNumber(value)) return yuan(value, valuePrefix)
  const sum = typeof value === 'number' ? inGroups(value) : value
  const text = dateFormat ? DateUtils.formatDateTimeToCustom(value, dateFormat) : sum
  return `${valuePrefix}${text}${unit ? ` ${unit}` : ''}`
}
