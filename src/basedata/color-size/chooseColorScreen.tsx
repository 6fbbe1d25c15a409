import {observer} from 'mobx-react-lite'
import {ScrollView} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {tileRowHeight} from '@/component/choosers/tile-grid'
import {TileSection} from '@/component/choosers/tile-section'
import {TileSearch} from '@/component/choosers/tile-section/tileSearch'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useAt} from '@/component/screens/screen'
import {useLoading} from '@/component/screens/screen/useLoading'
import {withLocalStore} from '@/core/inject'
import {ChooseColorStore} from './chooseColorStore'
import {openColorSizeSheet} from './colorSizeAddSheet'

/** Chooses a style's colours. */
const ChooseColor = observer(() => {
  const {store, params, close} = useAt<ChooseColorStore>(({store, params}) =>
    store.setInitialColorIds(params.selectedIds),
  )
  const {selectedColors, searchColors} = store
  const {reload, failure, isLoading} = useLoading(store.fetchColors)
  const add = () => openColorSizeSheet({completionHandler: chooseAdded})
  function chooseAdded(id: string) {
    store.setAddedId(id)
    reload()
  }
  function confirm() {
    params.completionHandler?.(selectedColors)
    close()
  }
  return (
    <Page>
      <NavigationHeader titleItem="选择颜色" />
      <ScrollView style={{flex: 1}} contentContainerStyle={{paddingBottom: 12}} keyboardShouldPersistTaps="handled">
        {failure || (
          <>
            <TileSection
              title="已选颜色"
              hint="请选择颜色"
              minHeight={tileRowHeight}
              tiles={selectedColors.map(color => ({
                key: color.id,
                name: color.codeName,
                badge: color.flag === 1 ? undefined : '停用',
                onRemove: () => store.unSelectItem(color),
              }))}
            />
            <TileSection
              title="所有颜色"
              hint={isLoading ? '' : '暂无数据'}
              head={
                <TileSearch
                  placeholder="输入颜色名称搜索"
                  text={() => store.searchText}
                  onChangeText={store.updateSearchColor}
                />
              }
              tiles={searchColors.map(color => ({
                key: color.id,
                name: color.codeName,
                onPress: () => store.selectItem(color),
              }))}
            />
          </>
        )}
      </ScrollView>
      {!failure && (
        <Footer>
          <PrimaryButton title="新增" plain onPress={add} containerStyle={{width: 96}} />
          <PrimaryButton title="确认选择" disabled={isLoading} onPress={confirm} containerStyle={{flex: 1}} />
        </Footer>
      )}
    </Page>
  )
})

export const ChooseColorScreen = withLocalStore(ChooseColor, ChooseColorStore)
