import {editSheet} from '@/component/screens/edit-sheet'
import {type Opening, ProviderFormStore} from './providerFormStore'

type Given = Pick<Opening, 'providerListType' | 'processItem'>

/** Adds a partner on the spot, in a sheet; answers its `id` and `name`. */
export const openProviderFormView = editSheet<ProviderFormStore, {id: string; name: string}, Given>(ProviderFormStore, {
  title: ({store}) => `新增${store.kind.noun}`,
  setUp: ({store, params}) => store.setUp(params),
  saved: '保存成功',
  result: (answer, {store}) => store.saved(answer),
})
