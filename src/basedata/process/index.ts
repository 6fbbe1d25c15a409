import {editScreen} from '@/component/edit-screen'
import {ProcessDetailStore} from './processDetailStore'

export type {ProcessDetail} from './processDetailStore'

export const ProcessDetailScreen = editScreen(ProcessDetailStore, {
  title: '新增工序',
  saved: '保存成功!',
  closes: ({store, params}) => !store.isNew || !!params.completionHandler,
})
