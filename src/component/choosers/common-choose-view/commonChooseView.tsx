import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {useReading} from '@/component/screens/screen/useReading'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {type ChooseListOptions, ChooseListView} from './chooseListView'
import type {BaseDataSelectType, Query} from './choosers'
import {CommonChooseStore} from './commonChooseStore'

export type CommonChooseOptions = ChooseListOptions & {
  type: BaseDataSelectType
  /** Narrows the list: a supplier's id for its colour cards, a style's for its processes. */
  queryCondition?: Query
  excludeIds?: unknown[]
  /** Of `initialValue`, in its order. Without them a record that has not been loaded is not handed on. */
  initialNames?: string
  /** Offers disabled records too, so marked: where something is looked up, not entered. */
  hasDisabled?: boolean
}

const CommonChoose = observer((props: CommonChooseOptions) => {
  const {type, queryCondition, excludeIds, initialNames, hasDisabled, ...list} = props
  const store = useLocalStore<CommonChooseStore>()
  const read = useReading()
  const reload = () => read(() => store.fetchData(), {letsTouch: true})

  // By content: a caller that draws anew hands over new objects that say the same.
  const question = JSON.stringify([type, queryCondition, excludeIds, list.initialValue])
  useEffect(() => {
    store.setup(type, queryCondition, excludeIds, list.initialValue, initialNames, hasDisabled)
    reload()
  }, [question])

  function search(text: string) {
    store.search(text)
    reload()
  }

  return (
    <ChooseListView
      {...list}
      key={type}
      data={store.source}
      isDisabled={store.isDisabled}
      isFixed={store.isFixed}
      nothing={list.addHandler ? undefined : store.nothing}
      refreshState={store.refreshState}
      onHeaderRefresh={reload}
      onFooterRefresh={() => read(() => store.fetchData(false), {quiet: true})}
      onSubmitEditing={store.showSearchBar ? search : undefined}
    />
  )
})

/** Master data to choose from: suppliers, clients, staff, warehouses, code tables ... */
export const CommonChooseView = withLocalStore(CommonChoose, CommonChooseStore)
