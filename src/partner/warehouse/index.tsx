import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import {InvDetailStore, InvManageStore} from './warehouseStores'

export const InvManageScreen = masterScreen(InvManageStore, {
  title: '仓库设置',
  noun: '仓库',
  placeholder: '请输入',
  screen: 'InvDetailScreen',
  row: ({name, remark, qzCaption}) => ({
    title: name,
    lines: [[qzCaption?.depId, qzCaption?.typeId].filter(Boolean).join(' | '), remark && `备注：${remark}`],
  }),
})

export const InvDetailScreen = editScreen(InvDetailStore, {title: '新增仓库', saved: ({msg}) => msg || '保存成功!'})
