import type {BaseDataSelectType} from '@/component/choosers/common-choose-view'
import type {CodeList} from '@/core/api'
import {DateUtils} from '@/core/date'

export enum SearchType {
  SearchTypeDate = 0,
  SearchTypeMutilSelect = 1,
  SearchTypeSingleSelect = 2,
  /** A lowest and a highest number. */
  SearchTypeRange = 3,
  /** The list screen's own picker. */
  SearchTypeSearch = 4,
  SearchTypeDropDown = 5,
  SearchTypeInput = 6,
  /** A text field with suggestions. */
  SearchTypeSearchDropDown = 7,
  SearchTypeChoose = 8,
  SearchTypeMutilSelectChoose = 9,
  SearchTypeCategory = 10,
}

export type FilterOption = {
  title: string
  isSelected?: boolean
  /** An option without one, such as "全部", sends nothing. */
  paramValue?: string
  /** Stands for all the others together. */
  isSelectedAll?: boolean
}

/** One criterion of a list filter. */
export type SearchFilterRow<Key extends string = string> = {
  /** The query field; for days and ranges the stem of `keyGte` and `keyLte`. */
  key: Key
  type: SearchType
  title: string
  start?: string
  end?: string
  /** Of a preset range of days, such as 近30天: its first and last day, counted back from whatever day it is. */
  daysBack?: readonly [first: number, last: number]
  /**
   * The user has not chosen these days or states: who searches for a text looks at all. Days then leave out only what is
   * finished.
   */
  isProposed?: boolean
  /** Said beside the title while that is so. */
  proposal?: string
  /** The options of the two select types. */
  data?: FilterOption[]
  /** The code list that they come from, and those of its codes that are selected at first. */
  codes?: {domain: CodeList; selected?: readonly number[]}
  /** What the row's box shows. */
  value?: string
  /** What is sent for it; empty means no criterion. */
  paramValue?: string
  placeholder?: string
  keyboardType?: 'default' | 'phone-pad' | 'number-pad' | 'numeric' | 'decimal-pad' | 'numbers-and-punctuation'
  dropDownDatas?: {name: string; paramValue?: string; isSelected?: boolean}[]
  /** `title` is the chooser's subject, `key` the kind of record it offers. */
  chooseConfig?: {title: string; key: BaseDataSelectType; queryCondition?: Record<string, unknown>}
}

/** What a row says by now of a preset range. A list may stay open overnight. */
export const daysOf = ([first, last]: readonly [number, number]) => ({
  start: DateUtils.transferDaySinceToday(first),
  end: DateUtils.transferDaySinceToday(last),
})

export type FilterParams = Record<string, string>

function range({key, start, end}: SearchFilterRow, endOfDay = ''): FilterParams {
  return {...(start && {[`${key}Gte`]: start}), ...(end && {[`${key}Lte`]: end + endOfDay})}
}

/** The query fields of one row; none when it has nothing to say. */
export function rowParams(row: SearchFilterRow): FilterParams {
  const {key, type, data = [], paramValue} = row
  const selected = data.filter(option => option.isSelected).map(option => option.paramValue)
  const one = (value?: string): FilterParams => (value ? {[key]: value} : {})
  switch (type) {
    case SearchType.SearchTypeDate:
      return {...range(row, ' 23:59:59'), ...(row.isProposed && {proposedDays: key})}
    case SearchType.SearchTypeRange:
      return range(row)
    case SearchType.SearchTypeSingleSelect:
      return one(selected[0])
    case SearchType.SearchTypeMutilSelect:
      return one(selected.filter(Boolean).join(','))
    default:
      return one(paramValue)
  }
}
