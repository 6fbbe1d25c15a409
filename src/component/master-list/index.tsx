import {renderSwitch} from '@/component/form-edit-view'
import {getFormItem} from '@/component/form-store'
import {
  type ListAt,
  type ListScreenTable,
  type ListTable,
  listScreen,
  listView,
  type RowOf,
} from '@/component/list-screen'
import {handlerOf, type ScreenNames} from '@/component/screen'
import type {MasterStore} from './masterStore'
import {MasterRow, type Shown} from './row'

export {MasterStore} from './masterStore'

export type MasterTable<S> = Omit<ListTable<S>, 'row' | 'add'> & {
  /** What the list holds: 新增 and this is the button at its foot. */
  noun: string
  row: (record: RowOf<S>) => Shown
  /** The form that a row opens, with the record's `id`; also for a new one. */
  screen: keyof ScreenNames
  /** What the form is told beside `id` and `completionHandler`, or in their place. */
  params?: (record: RowOf<S> | undefined, at: ListAt<S>) => object | undefined
  /** 启用 and 停用 are done at once; otherwise they ask first. */
  togglesAtOnce?: boolean
}

type StoreClass<S> = new (...args: any[]) => S

/**
 * The list of a kind of record, with its switch to disable them and its way to the form. Opened with `selectedHandler`
 * it hands the tapped record to that instead, and its caller closes it.
 */
export const masterScreen = <S extends MasterStore<any>>(
  Store: StoreClass<S>,
  {title, right, ...table}: MasterTable<S> & Pick<ListScreenTable<S>, 'title' | 'right'>,
) => listScreen<S>(Store, {title, right, ...listOf(table)})

/** The same as a part of another screen, which may give it the `selectedHandler`. */
export const masterView = <S extends MasterStore<any>>(Store: StoreClass<S>, table: MasterTable<S>) =>
  listView<S, {selectedHandler?: (record: RowOf<S>) => void}>(Store, listOf(table))

function listOf<S extends MasterStore<any>>(table: MasterTable<S>): ListTable<S> {
  const {noun, row, screen, params, togglesAtOnce, top, ...list} = table
  const open = (record: RowOf<S> | undefined, at: ListAt<S>) => {
    const choose = handlerOf(at.params.selectedHandler)
    if (record && choose) return choose(record)
    at.navigation.push(screen, {
      ...(record && {id: record.id}),
      completionHandler: choose ?? at.reload,
      ...params?.(record, at),
    })
  }
  return {
    ...list,
    top: at => (
      <>
        {at.store.hasDisabledSwitch && <DisabledSwitch noun={noun} at={at} />}
        {top?.(at)}
      </>
    ),
    add: at => (at.store.canAdd ? {title: `新增${noun}`, open: () => open(undefined, at)} : undefined),
    row: (record, at, place) => (
      <MasterRow
        hasLine={place > 0}
        record={record}
        shown={row(record)}
        store={at.store}
        asks={!togglesAtOnce}
        onPress={() => open(record, at)}
      />
    ),
  }
}

type SwitchProps = {noun: string; at: ListAt<MasterStore<any>>}

const DisabledSwitch = ({noun, at: {store, reload}}: SwitchProps) =>
  renderSwitch({
    item: getFormItem({key: 'includeDisables', title: `显示停用${noun}`, paramValue: store.includeDisables}),
    onChange(isOn) {
      store.setIncludeDisables(isOn)
      reload()
    },
  })
