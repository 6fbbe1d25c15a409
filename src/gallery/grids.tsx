import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {NavigationHeader} from '@/component/navigation-header'
import {Page} from '@/component/page'
import {SizeTableInput} from '@/component/size-table-input'
import {SkuQuantityStore} from '@/component/sku-quantity/skuQuantityStore'
import {Txt} from '@/component/txt'
import type {Examples} from './frame'

const colorNames =
  '黑色,米白,雾霾蓝,酒红,卡其,军绿,浅灰,藏青,粉色,焦糖,鹅黄,墨绿,驼色,豆沙,天蓝,杏色,砖红,银灰,橘色,香槟'
const sizeNames = '90,100,110,120,130,140,S,M,L,XL,2XL,3XL'

const idsOf = (names: string, first: number) =>
  names
    .split(',')
    .map((_, place) => place + first)
    .join()

const firstOf = (names: string, count: number) => names.split(',').slice(0, count).join()

function styleWith(colors: number, sizes: number) {
  const spec1Names = firstOf([colorNames, colorNames.replaceAll(',', '格,')].join(), colors)
  const spec2Names = firstOf(sizeNames, sizes)
  return {spec1Names, spec2Names, spec1Ids: idsOf(spec1Names, 500), spec2Ids: idsOf(spec2Names, 10)}
}

function filledStore(colors: number, sizes: number, enableSkus?: string[]) {
  const store = new SkuQuantityStore()
  store.productInfo = styleWith(colors, sizes)
  store.enableSkus = enableSkus
  store.productInfo.spec1Ids
    .split(',')
    .slice(0, 5)
    .forEach((color, row) => {
      store.productInfo?.spec2Ids.split(',').forEach((size, column) => {
        store.updateSKUItem(`${color}_${size}`, ['', '20', '40', '60', '60', '40'][(row + column) % 6] ?? '')
      })
    })
  return store
}

const Grid = observer(({store, hints}: {store: SkuQuantityStore; hints?: Map<string, string>}) => (
  <SizeTableInput
    header={store.header}
    values={store.addtionValue}
    enableKeys={store.enableSkus}
    placeholder={hints}
    onValueChange={store.updateSKUItem}
    onBatchEdit={store.batchUpdateSKUItem}
  />
))

const cells = ['500_10', '500_11', '501_10', '501_12', '502_11', '502_12']
const planned = new Map(cells.map((key, place) => [key, String(40 + place * 20)]))

export const grids: Examples = {
  数量录入: () => {
    const [few] = useState(() => filledStore(3, 3, cells))
    const [many] = useState(() => filledStore(14, 6))
    return (
      <Page>
        <NavigationHeader titleItem="数量录入" />
        <ScrollView>
          <View style={{padding: 12, gap: 12}}>
            <Txt bold>转交数量</Txt>
            <Grid store={few} hints={planned} />
            <Txt bold>生产数量</Txt>
            <Grid store={many} />
          </View>
        </ScrollView>
      </Page>
    )
  },
  大表: () => {
    const [store] = useState(() => filledStore(30, 12))
    return (
      <Page>
        <NavigationHeader titleItem="大表" />
        <View style={{padding: 12}}>
          <Grid store={store} />
        </View>
      </Page>
    )
  },
}
