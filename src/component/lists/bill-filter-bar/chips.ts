import type {DateFilterValue} from '@/component/lists/date-filter-sheet'
import type {FilterHeaderItem} from './index'

/** A chip above a list, with what a choice does. */
export type Chip = FilterHeaderItem & {onChoose: (value: any) => void}

/** The period of a list's store. */
export const periodChip = (store: {
  dateFilterData?: DateFilterValue
  setDateFilterData: (period: DateFilterValue) => void
}): Chip => ({key: 'date', type: 'date', value: store.dateFilterData, onChoose: store.setDateFilterData})

type Named = {id?: unknown; name: string}

type RecordChip<R> = {
  key: string
  /** What is chosen: 仓库, 账户. */
  title?: string
  records: readonly R[]
  chosenId?: unknown
  /** Given none for "全部…". */
  onChoose: (record?: R) => void
}

/** One of a few records, or all of them. Where two have one name it is the first. */
export const recordChip = <R extends Named>({records, chosenId, onChoose, ...chip}: RecordChip<R>): Chip => {
  const all = `全部${chip.title ?? '类型'}`
  return {
    ...chip,
    type: 'bottomchoose',
    source: [all, ...records.map(({name}) => name)],
    value: records.find(({id}) => id === chosenId)?.name ?? all,
    onChoose: text => onChoose(records.find(({name}) => name === text)),
  }
}
