import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import {StaffDetailStore, StaffListStore} from './staffStores'

export const StaffListScreen = masterScreen(StaffListStore, {
  title: '员工设置',
  noun: '员工',
  // The list itself always has whoever looks at it.
  empty: '员工都已授权',
  placeholder: '请输入名称、手机号搜索',
  screen: 'StaffDetailScreen',
  setUp: ({store, params}) => params.type === 'select' && store.chooseForAuth(),
  row: ({name, phone, qzCaption}) => ({title: name, tag: qzCaption?.roleIds, lines: [phone]}),
  chooser: ({store, params, close}) =>
    store.isForAuth
      ? person => {
          params.completeHandler?.(person)
          close()
        }
      : undefined,
  listsNew: true,
})

export const StaffDetailScreen = editScreen(StaffDetailStore, {
  title: '员工详情',
  question: ({store}) =>
    store.isOtherNumber ? '登录用的手机号不会跟着改变，要由总经理在“我的 - 授权管理”中更换。确认保存吗?' : '',
})
