import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import {ColorCardDetailStore} from './colorCardDetailStore'
import {ColorCardManageStore} from './colorCardManageStore'
import {ColorNumbers} from './colorNumbers'

export {ColorCardEditScreen, openColorNumber} from './colorCardEditScreen'

export const ColorCardManageScreen = masterScreen(ColorCardManageStore, {
  title: '色卡管理',
  noun: '色卡',
  placeholder: '请输入',
  screen: 'ColorCardDetailScreen',
  row: ({codeName, qzCaption}) => ({
    title: `色卡名称： ${codeName}`,
    lines: [`厂商名称：${qzCaption?.providerId ?? ''}`],
  }),
  params: dictItem => ({dictItem}),
})

export const ColorCardDetailScreen = editScreen(ColorCardDetailStore, {
  title: '新增色卡',
  saved: '保存成功',
  result: ({data}, {store}) => ({id: data.val, codeValue: data.codeValue, name: store.params.name}),
  closes: ({params}) => !!params.quickAddHandler,
  below: ({store, params}) => <ColorNumbers store={store} colorCardId={params.dictItem?.codeValue} />,
})
