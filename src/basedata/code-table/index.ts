import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import type {At} from '@/component/screens/screen'
import {needing} from '@/component/screens/screen/needing'
import {CommonFormEditStore} from './commonFormEditStore'
import {CommonFormStore} from './commonFormStore'

const nameOf = ({store}: At<CommonFormStore>) => store.typeInfo?.name ?? ''
/** What stands in 针型管理 are 针型. */
const nounOf = (name = '') => name.replace(/管理$/, '')

const Entries = masterScreen(CommonFormStore, {
  setUp: ({store, params}) => store.setKey(params.type),
  title: nameOf,
  noun: at => nounOf(nameOf(at)),
  placeholder: '请输入',
  screen: 'CommonFormEditScreen',
  row: ({codeName}) => ({title: codeName, hasArrow: true}),
  params: (entry, {store}) => ({...entry, ...store.typeInfo}),
})

const Entry = editScreen(CommonFormEditStore, {
  title: ({params}) => `${nounOf(params.name)}详情`,
  question: ({store}) => store.renaming,
  saved: '保存成功!',
  result: ({data}, {store}) => ({id: data.val, codeValue: data.codeValue, name: store.params.name}),
})

/** Each is told of which table. */
export const CommonFormScreen = needing(['type'], Entries)
export const CommonFormEditScreen = needing(['typeId'], Entry)
