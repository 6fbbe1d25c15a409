import {editScreen} from '@/component/screens/edit-screen'
import {masterView} from '@/component/screens/master-list'
import {DictCodes} from '@/core/enums'
import {openColorSizeSheet} from '../color-size/colorSizeAddSheet'
import {DictSelectView} from './dictSelectView'
import {SizeGroupDetailStore, SizeGroupListStore} from './sizeGroupStores'

export {ChooseSizeScreen} from './chooseSizeScreen'
export {DictSelectView} from './dictSelectView'

/** The groups of garment sizes; the host's search field gives `searchToken`. */
export const SizeGroupListView = masterView(SizeGroupListStore, {
  noun: '尺码组',
  screen: 'SizeGroupDetailScreen',
  togglesAtOnce: true,
  row: ({groupName, childNames}) => ({title: groupName, lines: [childNames]}),
})

export const SizeGroupDetailScreen = editScreen(SizeGroupDetailStore, {
  title: '尺码组详情',
  saved: '保存成功!',
  result: ({data}) => ({id: data.val}),
  // A style's form that lacked a group goes on with the new one.
  closes: ({params}) => !!params.quickAddHandler,
  below: ({store}) => (
    <DictSelectView
      typeId={DictCodes.Size}
      title="尺码"
      selectedItems={store.lines}
      onChange={store.setLines}
      onAdd={store.canAddSizes ? completionHandler => openColorSizeSheet({isSize: true, completionHandler}) : undefined}
    />
  ),
})
