import {Observer, observer} from 'mobx-react-lite'
import {useEffect, useRef} from 'react'
import {Pressable, ScrollView, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, hairline, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {EmptyView} from '@/component/lists/empty-view'
import {SearchBar} from '@/component/lists/search-bar'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useAt} from '@/component/screens/screen'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useLoading} from '@/component/screens/screen/useLoading'
import {useReading} from '@/component/screens/screen/useReading'
import {DictApi} from '@/core/api'
import {withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {openColorSizeSheet} from './colorSizeAddSheet'
import {type ColorSize, kindOf} from './entry'

const {colors} = DefaultTheme

@store
export class ColorManageStore {
  colors?: ColorSize[] = undefined
  searchText = ''
  isSize = false
  private newestLoad = 0

  constructor(private dictApi: DictApi) {}

  setIsSize(isSize = false) {
    this.isSize = isSize
  }
  setSearchText(text: string) {
    this.searchText = text
  }
  async fetchColors() {
    const load = ++this.newestLoad
    const query = {typeId: Number(kindOf(this.isSize).typeId), bizCodeNameLike: this.searchText}
    const {data} = await this.dictApi.fetchDictList(query)
    if (load === this.newestLoad && data?.rows) this.show(data.rows)
  }
  private show(rows: ColorSize[]) {
    this.colors = rows
  }
}

/** All colours, or all sizes, with their codes, two side by side. */
const ColorManage = observer(() => {
  const {store} = useAt<ColorManageStore>(({store, params}) => store.setIsSize(params.isSize))
  const {isSize} = store
  const {noun} = kindOf(isSize)
  const {refresh, failure, outdated} = useLoading(store.fetchColors)
  useFresh(refresh)
  const read = useReading()
  const open = (item?: ColorSize) => openColorSizeSheet({item, isSize})

  const waiting = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(waiting.current), [])
  function search(text: string) {
    store.setSearchText(text)
    clearTimeout(waiting.current)
    waiting.current = setTimeout(() => read(store.fetchColors, {quiet: true}), 500)
  }
  return (
    <Page>
      <NavigationHeader titleItem={`${noun}管理`} />
      {/* By itself, so that a letter that is typed draws no entry anew. */}
      <Observer>
        {() => (
          <SearchBar
            filterHidden
            placeholder={`请输入${noun}名称、代码搜索`}
            value={store.searchText}
            onChangeText={search}
            clearContent={() => search('')}
          />
        )}
      </Observer>
      {failure || outdated}
      <ScrollView style={{flex: 1}} keyboardShouldPersistTaps="handled">
        <View style={styles.table}>
          <Cell name={noun} code="代码" isHead />
          <Cell name={noun} code="代码" isHead isRight />
          {store.colors?.map((item, place) => (
            <Cell
              key={item.id}
              name={item.codeName}
              code={item.bizCode || item.codeValue}
              isRight={place % 2 === 1}
              onPress={() => open(item)}
            />
          ))}
        </View>
        {store.colors?.length === 0 && <EmptyView />}
      </ScrollView>
      <Footer>
        <PrimaryButton title={`新增${noun}`} onPress={() => open()} containerStyle={{flex: 1}} />
      </Footer>
    </Page>
  )
})

export const ColorManageScreen = withLocalStore(ColorManage, ColorManageStore)

type CellProps = {name: string; code: string; isHead?: boolean; isRight?: boolean; onPress?: () => void}

const Cell = ({name, code, isHead, isRight, onPress}: CellProps) => (
  <Pressable
    role={onPress && 'button'}
    disabled={!onPress}
    onPress={onPress}
    style={({pressed}) => [
      styles.cell,
      !isHead && {borderTopWidth: hairline},
      isRight && {borderLeftWidth: hairline},
      (isHead || pressed) && {backgroundColor: colors.primaryGroupBackgroundColor},
    ]}
  >
    {[name, code].map((text, place) => (
      <View key={place} style={[styles.text, place > 0 && styles.second]}>
        <Txt size={13} figures numberOfLines={2} color={isHead ? colors.secondaryInfoColor : undefined}>
          {text}
        </Txt>
      </View>
    ))}
  </Pressable>
)

const styles = StyleSheet.create({
  table: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    margin: r(12),
    overflow: 'hidden',
    borderRadius: 6,
    borderWidth: hairline,
    borderColor: colors.dashLineColor,
    backgroundColor: colors.primaryBackgroundColor,
  },
  cell: {
    width: '50%',
    height: 44,
    flexDirection: 'row',
    alignItems: 'center',
    borderColor: colors.dashLineColor,
  },
  text: {flex: 1, height: 44, paddingHorizontal: 6, alignItems: 'center', justifyContent: 'center'},
  second: {borderLeftWidth: hairline, borderColor: colors.dashLineColor},
})
