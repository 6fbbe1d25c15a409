import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {View} from 'react-native'
import {Txt} from '@/component/basics/txt'
import {PagedStore} from '@/component/lists/paged-store'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import {useReading} from '@/component/screens/screen/useReading'
import {type Either, type RowFrom, StatisticApi} from '@/core/api'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import type {PathIn} from '@/core/fieldPath'
import {localizeKey, type TextKey} from '@/core/i18n'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import type {ChartRow} from '../charts/axis'
import {picturesOf} from './productInfoView'
import {DetailHead, openDetail} from './sheet'

export type ProgressProcessDetailType = 'process' | 'processProvider'
type Props = {type: ProgressProcessDetailType; itemInfo?: ChartRow; params: object}

type Row = Either<
  RowFrom<StatisticApi['processOutReceiveDetailDiffByProduct']>,
  RowFrom<StatisticApi['vuzavadOutReceiveDetailByProduct']>
>
type Shown = Row & {code?: string; name?: string; imageUrls: ImageUrlItem[]}
type Column = DataTableColumn<Shown>

const column = (
  title: TextKey,
  key: PathIn<Shown>,
  width: number,
  more?: Pick<Column, 'type' | 'textStyle' | 'cell'>,
): Column => ({
  title: localizeKey(title),
  key,
  width,
  ...more,
})
/** Names differ at their ends: they have two lines. */
const named = (title: TextKey, field: 'processVuzavadId' | 'processId') =>
  column(title, `qzCaption.${field}`, 80, {
    cell: row => (
      <Txt size={13} numberOfLines={2} style={{lineHeight: 17}}>
        {row.qzCaption?.[field]}
      </Txt>
    ),
  })
const centred = {textStyle: {textAlign: 'center'}} as const
const style = () => column('mat', 'imageUrls', 115, {type: 'product'})
const numbers = () => [column('outSourceNum', 'outNum', 60, centred), column('receiveNum', 'receiveNum', 60, centred)]

/** What was sent out and came back of one process by factory and style, or at one factory by style and process. */
@store
export class ProcessProgressDetailStore extends PagedStore<Shown, {rows?: Row[]}> {
  type: ProgressProcessDetailType = 'process'
  private asked: object = {}

  constructor(private statisticApi: StatisticApi) {
    super()
  }
  setUp({type, itemInfo = {}, params}: Props) {
    const {processId, processVuzavadId, processorTypeId} = itemInfo
    this.type = type
    this.asked =
      type === 'process'
        ? {processId, ...params}
        : {...(processId && {processId}), ...params, processVuzavadId, processorTypeId}
  }
  protected freshQuery() {
    return {wrapper: true, ...this.asked}
  }
  protected request(query: object) {
    const {processOutReceiveDetailDiffByProduct, vuzavadOutReceiveDetailByProduct} = this.statisticApi
    return this.type === 'process'
      ? processOutReceiveDetailDiffByProduct(query)
      : vuzavadOutReceiveDetailByProduct(query)
  }
  protected rowsOf(data?: {rows?: Row[]}) {
    return data?.rows?.map(row => ({
      ...row,
      code: row.matProductCode,
      name: row.matProductName,
      imageUrls: picturesOf(row, 'matProductImgIds'),
    }))
  }
  get header(): Column[] {
    return this.type === 'process'
      ? [named('processVuzavad', 'processVuzavadId'), style(), ...numbers()]
      : [style(), named('processName', 'processId'), ...numbers()]
  }
}

const ProcessProgressDetailView = withLocalStore(
  observer((props: Props) => {
    const {type, itemInfo} = props
    const store = useLocalStore<ProcessProgressDetailStore>()
    const read = useReading()
    const load = (isHeader = true) => read(() => store.fetchData(isHeader), {letsTouch: true})
    useEffect(() => {
      store.setUp(props)
      load()
    }, [store])
    const name = type === 'process' ? 'processId' : 'processVuzavadId'
    return (
      <>
        <DetailHead
          label={`${localizeKey('outSource')}/${localizeKey('receive')}:`}
          sums={[itemInfo?.outNum, itemInfo?.receiveNum]}
        >
          <Txt size={15} bold>
            {itemInfo?.qzCaption?.[name]}
          </Txt>
        </DetailHead>
        <View style={{flex: 1}}>
          <DataTableView
            item={{header: store.header, addtionValue: store.source}}
            rowStyle={{height: 44}}
            refreshState={store.refreshState}
            failure={store.failure}
            onHeaderRefresh={() => load()}
            onFooterRefresh={() => load(false)}
            footerNoMoreDataText=""
          />
        </View>
      </>
    )
  }),
  ProcessProgressDetailStore,
)

export const showProcessProgress = (props: Props) =>
  openDetail(
    localizeKey(props.type === 'process' ? 'processDetail' : 'processVuzavadDetail'),
    <ProcessProgressDetailView {...props} />,
  )
