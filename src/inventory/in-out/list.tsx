import {View} from 'react-native'
import {allowed, chosenTitle, refuseUnseen, titleTabs} from '@/component/lists/choice-tabs'
import {dateRangeRow, filterOf, isVoidRow} from '@/component/lists/search-filter-store'
import {CodedPicture} from '@/component/pictures/coded-picture'
import {BillListStore, billListScreen, type Seen} from '@/component/screens/bill-list'
import {InvApi, type RowFrom} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {InvInoutType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import type {GoodsRow} from '@/core/material/goodsLine'
import {permissionMap} from '@/core/permissionMap'
import {store} from '@/core/store'

const {invInOut} = permissionMap.workbench.inv

const tabs = [
  {key: InvInoutType.Out, title: '出库', right: invInOut.out},
  {key: InvInoutType.In, title: '入库', right: invInOut.in},
]

type Bill = RowFrom<InvApi['invInOutList']>

@store
export class FabricProcessListStore extends BillListStore<Bill> {
  /** The first that the role may see; some see neither. */
  invInOutType = allowed(tabs)[0]?.key
  readonly filterStore = filterOf(() => [dateRangeRow('billTime'), isVoidRow()])

  constructor(private invApi: InvApi) {
    super()
  }
  setInvInOutType(type: InvInoutType) {
    this.invInOutType = type
  }
  protected get rights() {
    return this.invInOutType === InvInoutType.In ? invInOut.in : invInOut.out
  }
  protected params() {
    return {srcType: 2, inOutType: this.invInOutType, ...super.params()}
  }
  protected async request(query: object) {
    refuseUnseen(tabs)
    return this.invApi.invInOutList(query)
  }
  protected invalidate(seen: Seen) {
    return this.invApi.invalidInvInOut(seen)
  }
}

const shown = 5

function Pictures({lines}: {lines: GoodsRow[]}) {
  const {getImageUrlsByArr} = useGlobalData(DocSvc)
  return (
    <View style={{flexDirection: 'row', gap: 4, paddingTop: 4}}>
      {lines.slice(0, shown).map(({matCode, matImgIds, qzDocCaptions}, place) => (
        <CodedPicture
          key={place}
          code={matCode}
          imageUrls={getImageUrlsByArr(qzDocCaptions?.matImgIds, matImgIds)}
          more={place === shown - 1 ? lines.length - shown : undefined}
        />
      ))}
    </View>
  )
}

/** What came in and went out for a reason of its own. */
export const FabricProcessListScreen = billListScreen(FabricProcessListStore, {
  noun: ({store}) => `${chosenTitle(tabs, store.invInOutType) || '出入库'}单`,
  title: at =>
    !!at.store.invInOutType && titleTabs(at, {tabs, chosen: at.store.invInOutType, onChoose: at.store.setInvInOutType}),
  placeholder: '请输入',
  screen: () => 'FabricProcessDetailScreen',
  card: ({details = []}) => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'normal', title: '原因', key: 'qzCaption.inOutReason'},
    {type: 'normal', title: '仓库', key: 'qzCaption.invId'},
    {type: 'boldValue', title: '数量', key: 'totalText'},
    {type: 'custome', hidden: !details.length, children: <Pictures lines={details} />},
    {
      type: 'bottom',
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
      key: ['qzCaption.staffId', 'billTime'],
    },
  ],
  add: ({store, navigation, reload}) => {
    const {invInOutType, canAdd} = store
    const open = () => navigation.push('FabricProcessScreen', {invInOutType, completionHandler: reload})
    return canAdd ? {title: invInOutType === InvInoutType.In ? '新增入库' : '新增出库', open} : undefined
  },
})
