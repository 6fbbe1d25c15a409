import {editScreen} from '@/component/screens/edit-screen'
import {ProcessDetailStore} from './processDetailStore'

export {ChooseProcessScreen} from './chooseProcessScreen'
export type {ProcessFlowSelection} from './chooseProcessStore'
export type {ProcessDetail} from './processDetailStore'
export {ProcessManageScreen} from './processManageScreen'

export const ProcessDetailScreen = editScreen(ProcessDetailStore, {
  title: '新增工序',
  saved: '保存成功!',
  closes: ({store, params}) => !store.isNew || !!params.completionHandler,
  result: ({data}) => data?.val,
})
