import {container} from '@/core/inject'
import type {BaseDataSelectType} from './choosers'
import {type ChosenRecord, CommonChooseStore} from './commonChooseStore'

/** What a form proposes where there is nothing to choose: the one record that the chooser offers. */
export async function theOnly(type: BaseDataSelectType, query?: object): Promise<ChosenRecord | undefined> {
  const store = container.resolve(CommonChooseStore)
  store.setup(type, {...query})
  await store.fetchData()
  const [first, ...others] = store.source
  return others.length ? undefined : first
}
