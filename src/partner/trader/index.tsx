import {Tabs} from '@/component/basics/tabs'
import {listScreen} from '@/component/screens/list-screen'
import {RecordRow} from '@/component/screens/master-list'
import {handlerOf} from '@/component/screens/screen'
import {ProviderOrVuzavadStore} from './traderStore'

export {type Trader, TraderType} from './traderStore'

/** Has a statement choose whom it is about. Its `selectedHandler` is given the record and its `TraderType`. */
export const ProviderOrVuzavadScreen = listScreen(ProviderOrVuzavadStore, {
  title: ({store, reload}) => (
    <Tabs
      items={store.tabs}
      activeItemIndex={store.tabIndex}
      onTabItemClick={index => {
        store.setTabIndex(index)
        reload()
      }}
      tabContainerStyle={{borderBottomWidth: 0}}
      tabItemStyle={{paddingHorizontal: 16}}
      underlineStyle={{width: 30}}
    />
  ),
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
