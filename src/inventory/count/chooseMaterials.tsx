import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {TickBox} from '@/component/basics/check-box'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {chosenTitle, titleTabs} from '@/component/lists/choice-tabs'
import {tickBySpace} from '@/component/lists/list-keys'
import {PagedStore} from '@/component/lists/paged-store'
import {isDisabledRow} from '@/component/lists/search-filter-store'
import {SearchFilterView} from '@/component/lists/search-filter-view'
import {SortSearchFilterBar} from '@/component/lists/sort-search-filter-bar'
import {ProductLine} from '@/component/pictures/product-line'
import {type ListAt, listScreen} from '@/component/screens/list-screen'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {store} from '@/core/store'
import {MatFilterStore} from '@/material'
import {goodsKind} from '../kinds'

const {Product, Fabric, Accessories} = MaterialType

type Row = {
  id: number
  flag?: number
  code?: string
  name?: string
  imgIds?: string
  qzCaption?: {spec1Ids?: string; spec2Ids?: string; providerId?: string}
}

const sortSource = [
  {title: '默认排序'},
  {title: '按创建时间(最早)', orderBy: 'createdDate'},
  {title: '按创建时间(最晚)', orderBy: 'createdDate desc'},
]

/** Only styles have a year, a season and their people. */
@store
class CountedFilterStore extends MatFilterStore {
  private isOfStyles = true

  setType(type: MaterialType) {
    this.isOfStyles = type === Product
    this.layOutAnew()
  }
  setUpSearchData() {
    if (this.isOfStyles) super.setUpSearchData()
    else this.setRows([isDisabledRow({withAll: true})])
  }
}

/** What is to be counted: any number of styles, fabrics or accessories. */
@store
export class InvAdjustChooseMatStore extends PagedStore<Row> {
  protected findsDisabled = true
  materialType = Product
  private sortIndex = 0
  private ticked = new Set<number>()

  constructor(
    public filterStore: CountedFilterStore,
    private docSvc: DocSvc,
    private bizParamsStore: BizParamsStore,
  ) {
    super()
  }
  get tabs() {
    const {materialName} = this.bizParamsStore
    return [Product, Fabric, Accessories].map(key => ({key, title: materialName(key)}))
  }
  setMaterialType(type: MaterialType) {
    this.materialType = type
    this.filterStore.setType(type)
  }
  setSort(place: number) {
    this.sortIndex = place
  }

  protected params() {
    const {orderBy} = sortSource[this.sortIndex] ?? {}
    return {...super.params(), ...(orderBy && {orderBy})}
  }
  protected request(query: object) {
    return goodsKind(this.materialType).api.list(query)
  }
  async fetchData(isHeader = true) {
    if (isHeader) this.ticked.clear()
    await super.fetchData(isHeader)
  }

  isSelected({id}: Row) {
    return this.ticked.has(id)
  }
  toggle({id}: Row) {
    if (!this.ticked.delete(id)) this.ticked.add(id)
  }
  get selectedIds() {
    return this.source
      .filter(this.isSelected)
      .map(({id}) => id)
      .join(',')
  }
  picturesOf(row: Row) {
    return this.docSvc.getImageUrlsBy(row)
  }
}

type At = ListAt<InvAdjustChooseMatStore>

const Material = observer(({row, store}: {row: Row; store: InvAdjustChooseMatStore}) => {
  const {code, name, qzCaption = {}} = row
  const isTicked = store.isSelected(row)
  const notes =
    store.materialType === Product
      ? [`颜色：${qzCaption.spec1Ids ?? ''}`, `尺码：${qzCaption.spec2Ids ?? ''}`]
      : [`供应商：${qzCaption.providerId ?? ''}`]
  return (
    <Card>
      <Pressable
        role="checkbox"
        aria-checked={isTicked}
        onPress={() => store.toggle(row)}
        {...{onKeyDown: tickBySpace}}
        style={({pressed}) => [styles.row, pressed && {backgroundColor: DefaultTheme.colors.cardBackgroundColor}]}
      >
        <TickBox isTicked={isTicked} />
        <View style={{flex: 1}}>
          <ProductLine product={{code, name, imageUrls: store.picturesOf(row)}}>
            {notes.map(note => (
              <Txt key={note} size={12} numberOfLines={2} color={DefaultTheme.colors.tertiaryInfoColor}>
                {note}
              </Txt>
            ))}
          </ProductLine>
        </View>
        {row.flag === 0 && <Tag text="已停用" tone="off" />}
      </Pressable>
    </Card>
  )
})

const Bar = observer(({at: {store, reload}}: {at: At}) => (
  <SortSearchFilterBar
    sortSource={sortSource.map(({title}) => title)}
    sortHandler={place => {
      store.setSort(place)
      reload()
    }}
    searchHandler={text => {
      store.setSearchText(text)
      reload()
    }}
    isFilterSet={store.filterStore.isSet}
    filterView={<SearchFilterView store={store.filterStore} onConfirm={reload} />}
  />
))

function confirm({store: {selectedIds, materialType}, navigation}: At) {
  if (!selectedIds) return alert('请选择货品')
  navigation.push('InvAdjustDetailScreen', {materialIds: selectedIds, materialType})
}

export const InvAdjustChooseMatScreen = listScreen(InvAdjustChooseMatStore, {
  noun: ({store}) => chosenTitle(store.tabs, store.materialType),
  title: at => titleTabs(at, {tabs: at.store.tabs, chosen: at.store.materialType, onChoose: at.store.setMaterialType}),
  // The bar has the filter.
  filtersBySearch: () => true,
  head: at => <Bar at={at} />,
  row: (row, {store}) => <Material row={row} store={store} />,
  foot: at => <PrimaryButton title="确认" onPress={() => confirm(at)} containerStyle={{flex: 1}} />,
})

const styles = StyleSheet.create({
  row: {flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: r(12), paddingVertical: 10},
})
