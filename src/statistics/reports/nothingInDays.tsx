import {observer} from 'mobx-react-lite'
import type {CountedDays} from '@/component/lists/date-filter-view'
import {EmptyView} from '@/component/lists/empty-view'

/** Names the days of which there is nothing, and leads to all. */
export const NothingInDays = observer(({days, onWiden}: {days: CountedDays; onWiden: () => void}) => {
  if (days.areAll) return <EmptyView />
  const open = () => {
    days.widen()
    onWiden()
  }
  return <EmptyView desc={`${days.name}没有数据`} way={{title: '查看全部时间', open}} />
})
