import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {ScrollView} from 'react-native'
import {type Cells, QuantityTable} from '@/component/quantities/quantity-grid'
import {useReading} from '@/component/screens/screen/useReading'
import {StatisticApi} from '@/core/api'
import {cellKey} from '@/core/cell'
import {localizeKey} from '@/core/i18n'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import type {ChartRow} from '../charts/axis'
import {ProductInfoView, picturesOf} from './productInfoView'
import {DetailHead, openDetail} from './sheet'

const totalOf = (cells: Cells) => numberUtil.toFixed([...cells.values()].reduce<number>(numberUtil.plus, 0), 2)

/** Of one style, by colour and size: what was planned in the days, and what of it has come into stock. */
@store
export class StyleProgressDetailStore {
  productInfo?: ChartRow = undefined
  produceSkus: Cells = new Map()
  inSkus: Cells = new Map()

  constructor(private statisticApi: StatisticApi) {}

  async fetchData(matProductId: unknown, params: object) {
    const {data} = await this.statisticApi.productProduceDeliveryDiffDetail({wrapper: true, matProductId, ...params})
    this.show(data)
  }
  private show({simpleProductInfo, rows = []}: any) {
    const cells = (field: string): Cells =>
      new Map(rows.map((row: ChartRow) => [cellKey(row.spec1Id, row.spec2Id), String(row[field] ?? 0)]))
    this.productInfo = {...simpleProductInfo, imageUrls: picturesOf(simpleProductInfo, 'matProductImgIds')}
    this.produceSkus = cells('num')
    this.inSkus = cells('deliveryNum')
  }

  get produceTotal() {
    return totalOf(this.produceSkus)
  }
  get inTotal() {
    return totalOf(this.inSkus)
  }
}

type Props = {productInfo: ChartRow; params: object}

const StyleProgressDetailView = withLocalStore(
  observer(({productInfo: {productId}, params}: Props) => {
    const store = useLocalStore<StyleProgressDetailStore>()
    const read = useReading()
    useEffect(() => {
      read(() => store.fetchData(productId, params), {letsTouch: true})
    }, [store])
    const {productInfo} = store
    if (!productInfo) return null
    const {imageUrls, matProductCode, matProductName} = productInfo
    return (
      <>
        <DetailHead
          label={`${localizeKey('production')}/${localizeKey('purIn')}:`}
          sums={[store.produceTotal, store.inTotal]}
        >
          <ProductInfoView
            productInfo={{imageUrl: imageUrls, productCode: matProductCode, productName: matProductName}}
          />
        </DetailHead>
        <ScrollView contentContainerStyle={{padding: 12}}>
          <QuantityTable style={productInfo} cells={store.produceSkus} done={store.inSkus} />
        </ScrollView>
      </>
    )
  }),
  StyleProgressDetailStore,
)

export const showStyleProgress = (props: Props) =>
  openDetail(localizeKey('matDetail'), <StyleProgressDetailView {...props} />)
