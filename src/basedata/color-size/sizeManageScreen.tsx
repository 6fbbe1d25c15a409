import {Observer, observer} from 'mobx-react-lite'
import Animated, {useAnimatedRef} from 'react-native-reanimated'
import {Page} from '@/component/basics/page'
import {TextButton} from '@/component/basics/text-button'
import {TileSection} from '@/component/choosers/tile-section'
import {busy} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {ChoiceTabs} from '@/component/lists/choice-tabs'
import {SearchBar} from '@/component/lists/search-bar'
import {useLeaveGuard} from '@/component/screens/leave-guard'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useAt} from '@/component/screens/screen'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useLoading} from '@/component/screens/screen/useLoading'
import {withLocalStore} from '@/core/inject'
import {SizeGroupListView} from '../size-group'
import {openColorSizeSheet} from './colorSizeAddSheet'
import type {ColorSize} from './entry'
import {SizeManageStore} from './sizeManageStore'

const tabs = [
  {key: 0, title: '尺码组'},
  {key: 1, title: '尺码'},
]

/** The garment colours, or the sizes with their groups. */
const SizeManage = observer(() => {
  const {store} = useAt<SizeManageStore>(({store, params}) => store.setColorSizeType(params.colorSizeType))
  const {isSize, isSort, tabIndex} = store
  const {reload, refresh, failure, outdated} = useLoading(store.fetchSizes)
  // Their order may just be changed.
  useFresh(() => isSort || refresh())
  const showsGroups = isSize && tabIndex === 0
  useLeaveGuard({hasChanged: !!store.sortedArr})

  function search() {
    store.submitSearch()
    reload()
  }
  const sort = isSort ? () => busy(store.saveSort) : () => store.setSort(true)
  return (
    <Page>
      <NavigationHeader
        titleItem={
          isSize ? <ChoiceTabs isTitle tabs={tabs} chosen={tabIndex} onChoose={store.setTabIndex} /> : '颜色管理'
        }
        rightItem={!showsGroups && <TextButton title={isSort ? '完成' : '排序'} onPress={sort} />}
      />
      {/* By itself, so that a letter that is typed draws no entry anew. */}
      <Observer>
        {() => (
          <SearchBar filterHidden value={store.searchToken} onChangeText={store.setSearchToken} onSearch={search} />
        )}
      </Observer>
      {!showsGroups && outdated}
      {showsGroups ? <SizeGroupListView searchToken={store.searchedToken} /> : failure || <Entries store={store} />}
    </Page>
  )
})

export const SizeManageScreen = withLocalStore(SizeManage, SizeManageStore)

const Entries = observer(({store}: {store: SizeManageStore}) => {
  const {isSize, isSort, kind, sections} = store
  const scroller = useAnimatedRef<Animated.ScrollView>()
  const open = (item?: ColorSize) => openColorSizeSheet({item, isSize})
  const tileOf = (item: ColorSize) => ({
    key: item.id,
    name: item.codeName,
    note: item.bizCode ? `(${item.bizCode})` : '',
    onPress: isSort ? undefined : () => (store.canUpdate ? open(item) : Toast.show('暂无修改权限')),
  })
  const add = {key: 'add', adds: `新增${kind.noun}`, note: '', onPress: () => open()}
  return (
    <Animated.ScrollView
      ref={scroller}
      style={{flex: 1}}
      contentContainerStyle={{paddingBottom: 12}}
      keyboardShouldPersistTaps="handled"
    >
      <TileSection
        title={`所有${kind.noun}`}
        note={isSort ? '(拖拽进行排序)' : undefined}
        tiles={[...sections.all.map(tileOf), ...(store.canAdd && !isSort ? [add] : [])]}
        onSort={isSort ? store.sort : undefined}
        scroller={scroller}
      />
      {!isSort && <TileSection title={`已停用${kind.noun}`} tiles={sections.disabled.map(tileOf)} />}
    </Animated.ScrollView>
  )
})
