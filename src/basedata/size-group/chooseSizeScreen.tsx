import {observer} from 'mobx-react-lite'
import {ScrollView} from 'react-native'
import {GroupBlock} from '@/basedata/groupBlock'
import {alert} from '@/component/alert'
import {messageOf} from '@/component/busy'
import {EmptyView} from '@/component/empty-view'
import {Footer} from '@/component/footer'
import {NavigationHeader} from '@/component/navigation-header'
import {Page} from '@/component/page'
import {PrimaryButton} from '@/component/primary-button'
import {useAt} from '@/component/screen'
import {useLoading} from '@/component/screen/useLoading'
import {SearchBar} from '@/component/search-bar'
import {withLocalStore} from '@/core/inject'
import {ChooseSizeStore} from './chooseSizeStore'

/** Chooses a style's size group and which of its sizes the style has. */
const ChooseSize = observer(() => {
  const {store, params, close} = useAt<ChooseSizeStore>()
  const {source, selectGroupId, selectedIds} = store
  const {reload, failure, isLoading} = useLoading(() => store.load(params))

  async function confirm() {
    const {selectedItem} = store
    if (!selectedItem) return alert('请选择尺码组')
    try {
      await params.completionHandler?.(selectedItem)
      close()
    } catch (error) {
      alert(messageOf(error))
    }
  }
  return (
    <Page>
      <NavigationHeader titleItem="选择尺码" />
      <SearchBar filterHidden value={store.searchToken} onChangeText={store.setSearchToken} onSearch={reload} />
      <ScrollView style={{flex: 1}} contentContainerStyle={{paddingBottom: 12}} keyboardShouldPersistTaps="handled">
        {!source.length && (failure || (!isLoading && <EmptyView />))}
        {source.map(group => (
          <GroupBlock
            key={group.id}
            name={group.name}
            isChosen={group.id === selectGroupId}
            onChoose={() => store.selectGroup(group)}
            tiles={group.childValues.map((code, place) => ({
              key: code,
              name: group.childs[place],
              isChosen: group.id === selectGroupId && selectedIds.includes(code),
              onPress: () => store.toggleSize(code),
            }))}
          />
        ))}
      </ScrollView>
      <Footer>
        <PrimaryButton title="确认选择" onPress={confirm} containerStyle={{flex: 1}} />
      </Footer>
    </Page>
  )
})

export const ChooseSizeScreen = withLocalStore(ChooseSize, ChooseSizeStore)
