import type {BaseDataSelectType} from '@/component/choosers/common-choose-view'
import type {CodeList} from '@/core/api'
import {daysOf, type FilterOption, type SearchFilterRow, SearchType} from './searchFilterRow'

const {SearchTypeDate, SearchTypeSingleSelect, SearchTypeMutilSelect, SearchTypeChoose} = SearchType

const lastMonth = [29, 0] as const

/** The last 30 days, today among them. */
export const dateRangeRow = <Key extends string>(key: Key, title = '时间范围'): SearchFilterRow<Key> => ({
  key,
  type: SearchTypeDate,
  title,
  ...daysOf(lastMonth),
  daysBack: lastMonth,
  isProposed: true,
})

/** The same where the list shows what is unfinished whatever its day. */
export const openDaysRow = <Key extends string>(key: Key, title?: string): SearchFilterRow<Key> => ({
  ...dateRangeRow(key, title),
  proposal: '未完成的不限时间',
})

export const isVoidRow = (): SearchFilterRow<'flag'> => ({
  key: 'flag',
  type: SearchTypeSingleSelect,
  title: '是否作废',
  data: [
    {title: '已作废', paramValue: '-1'},
    {title: '未作废', paramValue: '1', isSelected: true},
  ],
})

export const isDisabledRow = ({withAll = false, isChosen = true} = {}): SearchFilterRow<'flag'> => ({
  key: 'flag',
  type: SearchTypeSingleSelect,
  title: '是否停用',
  data: [
    ...(withAll ? [{title: '全部'}] : []),
    {title: '否', paramValue: '1', isSelected: isChosen},
    {title: '是', paramValue: '0'},
  ],
})

/** One of a few values, or of a code list by its name. One that is selected at first is only proposed. */
export const oneOfRow = <Key extends string>(
  key: Key,
  title: string,
  values: FilterOption[] | CodeList,
): SearchFilterRow<Key> => ({
  key,
  type: SearchTypeSingleSelect,
  title,
  isProposed: true,
  ...(typeof values === 'string' ? {codes: {domain: values}} : {data: values}),
})

/** One of two values, or "全部", which is selected. */
export const eitherRow = <Key extends string>(
  key: Key,
  title: string,
  values: FilterOption[],
): SearchFilterRow<Key> => ({
  key,
  type: SearchTypeSingleSelect,
  title,
  data: [...values, {title: '全部', isSelected: true}],
})

/** A record from the chooser; `chooser` names the kind of record. */
export const chooseRow = <Key extends string>(
  key: Key,
  title: string,
  chooser: BaseDataSelectType,
  queryCondition?: Record<string, unknown>,
): SearchFilterRow<Key> => ({
  key,
  type: SearchTypeChoose,
  title,
  placeholder: `选择${title}`,
  chooseConfig: {title, key: chooser, queryCondition},
})

/** Any of the codes of a code list; `selected` are proposed. */
export const codeListRow = <Key extends string>(
  key: Key,
  title: string,
  domain: CodeList,
  selected?: number[],
): SearchFilterRow<Key> => ({
  key,
  type: SearchTypeMutilSelect,
  title,
  isProposed: true,
  codes: {domain, selected},
})
