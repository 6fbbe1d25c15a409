import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import {DepartmentDetailStore, DepartmentManageStore, infoOf} from './departmentStores'

export const DepartmentManageScreen = masterScreen(DepartmentManageStore, {
  title: '部门设置',
  noun: '部门',
  placeholder: '请输入',
  screen: 'DepartmentDetailScreen',
  row: ({name}) => ({title: name}),
  params: department => department && {id: undefined, info: infoOf(department)},
})

export const DepartmentDetailScreen = editScreen(DepartmentDetailStore, {title: '部门详情'})
