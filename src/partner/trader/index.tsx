import {chosenTitle, titleTabs} from '@/component/lists/choice-tabs'
import {listScreen} from '@/component/screens/list-screen'
import {RecordRow} from '@/component/screens/master-list'
import {handlerOf} from '@/component/screens/screen'
import {ProviderOrVuzavadStore, TraderType} from './traderStore'

export {type Trader, TraderType} from './traderStore'

const traderTabs = [
  {key: TraderType.provider, title: '供应商'},
  {key: TraderType.processingVuzavad, title: '加工厂'},
  {key: TraderType.client, title: '客户'},
]

/** Has a statement choose whom it is about. Its `selectedHandler` is given the record and its `TraderType`. */
export const ProviderOrVuzavadScreen = listScreen(ProviderOrVuzavadStore, {
  noun: ({store}) => chosenTitle(traderTabs, store.providerListType),
  title: at =>
    titleTabs(at, {tabs: traderTabs, chosen: at.store.providerListType, onChoose: at.store.setProviderListType}),
  hasNoHome: true,
  placeholder: '请输入',
  row: (row, {params}, place) => (
    <RecordRow
      hasLine={place > 0}
      record={row}
      shown={{title: row.name, tag: row.qzCaption?.typeId, lines: [row.phone]}}
      onPress={() => handlerOf(params.selectedHandler)?.(row, row.traderType)}
    />
  ),
})
