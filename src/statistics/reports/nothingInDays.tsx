import {observer} from 'mobx-react-lite'
import type {CountedDays} from '@/component/lists/date-filter-view'
import {EmptyView, type Nothing} from '@/component/lists/empty-view'

type Props = {
  days: CountedDays
  onWiden: () => void
  /** What there is nothing of. */
  noun?: string
  /** Said where there is nothing at all. */
  ever?: Nothing
}

/** Names the days of which there is nothing, and leads to all: what is older must not be entered once more. */
export function nothingInDays({days, onWiden, noun = '数据', ever = {}}: Props): Nothing {
  if (days.areAll) return ever
  const open = () => {
    days.widen()
    onWiden()
  }
  return {desc: `${days.name}没有${noun}`, hint: ever.hint, way: {title: '查看全部时间', open}}
}

export const NothingInDays = observer((props: Props) => <EmptyView {...nothingInDays(props)} />)
