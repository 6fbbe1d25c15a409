import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import {AddClientStore, ClientListStore} from './clientStores'

export const ClientListScreen = masterScreen(ClientListStore, {
  title: '客户',
  noun: '客户',
  placeholder: '输入客户名称、手机号搜索',
  screen: 'AddClientScreen',
  row: ({name, phone, qzCaption}) => ({title: name, tag: qzCaption?.level, lines: [phone]}),
})

export const AddClientScreen = editScreen(AddClientStore, {
  title: ({params}) => (params.id === undefined ? '新增客户' : '编辑客户'),
  hasNoHome: true,
  question: ({store: {keptCode}}) => keptCode && `客户代码不能清空，仍为${keptCode}。确认保存吗？`,
  result: ({data}, {store}) => ({...store.params, id: data.val}),
})
