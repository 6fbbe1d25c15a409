import {StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {type Answered, OrderApi} from '@/core/api'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

type SalesDeliverBill = Answered<'salesDeliver'> & {
  matProductImgIds?: string
  qzDocCaptions?: {matProductImgIds?: PictureAddresses[]}
}

@store
export class DeliverRecordStore extends BillListStore<SalesDeliverBill> {
  protected rights = permissionMap.workbench.deliver.deliver
  readonly filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])

  constructor(
    private orderApi: OrderApi,
    private docSvc: DocSvc,
  ) {
    super()
  }
  protected request(query: object) {
    return this.orderApi.deliverList(query)
  }
  protected invalidate(seen: Seen) {
    return this.orderApi.invalidSalesDeliver(seen)
  }
  picturesOf({qzDocCaptions, matProductImgIds}: SalesDeliverBill) {
    return this.docSvc.getImageUrlsByArr(qzDocCaptions?.matProductImgIds, matProductImgIds)
  }
}

/** What clients have sent back stands below 0. */
const wordFor = ({totalNum}: SalesDeliverBill) => (Number(totalNum) < 0 ? '退货' : '发货')

const most = 5

function Styles({bill, store}: {bill: SalesDeliverBill; store: DeliverRecordStore}) {
  const pictures = store.picturesOf(bill)
  const more = pictures.length - most
  return (
    <View style={styles.line}>
      {pictures.slice(0, most).map((picture, place) => (
        <View key={picture.uri ?? place}>
          <ImageThumbView url={pictures} showIndex={place} style={styles.picture} />
          {more > 0 && place === most - 1 && (
            <View pointerEvents="none" style={[styles.picture, styles.more]}>
              <Txt bold figures color="white">
                +{more}
              </Txt>
            </View>
          )}
        </View>
      ))}
      <Txt size={13} style={{flex: 1, textAlign: 'right'}}>
        {wordFor(bill)}{' '}
        <Txt size={16} bold figures color={DefaultTheme.colors.redColor}>
          {Math.abs(bill.totalNum ?? 0)}
        </Txt>
      </Txt>
    </View>
  )
}

/** What has left for clients. */
export const DeliverRecordScreen = billListScreen(DeliverRecordStore, {
  title: '发货记录',
  noun: '发货记录',
  placeholder: '请输入客户名、发货批次搜索',
  screen: () => 'DeliverRecordDetailScreen',
  fadesVoided: true,
  afterInvalid: (_bill, {params}) => params.completionHandler?.(),
  card: (bill, {store}) => [
    {type: 'boldValue', key: 'qzCaption.clientId'},
    {type: 'billno', title: `${wordFor(bill)}批次`, key: 'billNo'},
    {type: 'custome', children: <Styles bill={bill} store={store} />},
    {type: 'bottom', title: `${wordFor(bill)}日期`, key: 'billTime', dateFormat: 'YYYY-MM-DD'},
  ],
})

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 4},
  picture: {width: 44, height: 44, borderRadius: DefaultTheme.radius.radiusXs},
  more: {position: 'absolute', alignItems: 'center', justifyContent: 'center', backgroundColor: 'rgba(0,0,0,0.5)'},
})
