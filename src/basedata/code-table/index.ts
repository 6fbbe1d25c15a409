import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import type {At} from '@/component/screens/screen'
import {CommonFormEditStore} from './commonFormEditStore'
import {CommonFormStore} from './commonFormStore'

const nameOf = ({store}: At<CommonFormStore>) => store.typeInfo?.name ?? ''

export const CommonFormScreen = masterScreen(CommonFormStore, {
  setUp: ({store, params}) => store.setKey(params.type),
  title: nameOf,
  noun: nameOf,
  placeholder: '请输入',
  screen: 'CommonFormEditScreen',
  row: ({codeName}) => ({title: codeName, hasArrow: true}),
  params: (entry, {store}) => ({...entry, ...store.typeInfo}),
})

export const CommonFormEditScreen = editScreen(CommonFormEditStore, {
  title: ({params}) => `${params.name ?? ''}详情`,
  saved: '保存成功!',
  result: ({data}, {store}) => ({id: data.val, codeValue: data.codeValue, name: store.params.name}),
})
