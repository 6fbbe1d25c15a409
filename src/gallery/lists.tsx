import PencilLine from 'lucide-react-native/icons/pencil-line'
import Share2 from 'lucide-react-native/icons/share-2'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Figures} from '@/component/basics/figures'
import {Page} from '@/component/basics/page'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {DropSelector} from '@/component/choosers/drop-selector'
import {Toast} from '@/component/dialogs/toast'
import {periodChip, recordChip} from '@/component/lists/bill-filter-bar'
import {thisMonth} from '@/component/lists/date-filter-sheet'
import {renderInvFlowTab} from '@/component/lists/inv-flow-tab'
import {PagedStore} from '@/component/lists/paged-store'
import {RefreshSectionListView} from '@/component/lists/refresh-list-view'
import {ProductLine} from '@/component/pictures/product-line'
import {BillListStore, billListView} from '@/component/screens/bill-list'
import {DetailStore, detailScreen, qualityFigures, qualityTables} from '@/component/screens/detail-screen'
import {listScreen} from '@/component/screens/list-screen'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {store} from '@/core/store'
import {cloths} from './cloths'
import type {Examples} from './frame'

const pause = (ms: number) => new Promise(resolve => setTimeout(resolve, ms))

const processes = ['裁剪', '印花', '车缝', '锁眼', '后整'].map((name, id) => ({id: id + 1, name}))

const sentOut = Array.from({length: 45}, (_, place) => ({
  id: 900 - place,
  flag: 1,
  billNo: `WF2701${String(900 - place).padStart(4, '0')}`,
  processId: (place % 5) + 1,
  processName: processes[place % 5]?.name,
  price: (1.2 + place / 10).toFixed(2),
  totalNum: 40 * ((place % 9) + 1),
  billTime: '2027-01-03 16:20:11',
  qzCaption: {processVuzavadId: place % 3 ? '南口制衣厂' : '绍兴柯桥华美服装加工厂', recorderId: '周敏'},
}))

/** Answers as a server does, a little later. */
async function pageOf<R>(rows: R[], {pageNo = 1, pageSize = 0}: {pageNo?: number; pageSize?: number}) {
  await pause(300)
  const page = pageSize ? rows.slice((pageNo - 1) * pageSize, pageNo * pageSize) : rows
  return {code: 0, data: {rows: page, total: rows.length}}
}

@store
class SentOutStore extends BillListStore {
  protected readonly keepsVoided = true
  protected readonly rights = {}
  dateFilterData = thisMonth()
  processId?: number = undefined

  setProcess(process?: {id: number}) {
    this.processId = process?.id
  }
  mayInvalidate({flag}: {flag?: number}) {
    return flag !== -1
  }
  protected params() {
    return {processId: this.processId}
  }
  protected request({processId, ...query}: {processId?: number; pageNo?: number; pageSize?: number}) {
    return pageOf(
      sentOut.filter(bill => !processId || bill.processId === processId),
      query,
    )
  }
  protected invalidate() {
    return pause(300)
  }
}

const SentOutList = billListView(SentOutStore, {
  heading: '外发详情',
  headScrolls: true,
  chips: ({store}) => [
    recordChip({key: 'processId', records: processes, chosenId: store.processId, onChoose: store.setProcess}),
    periodChip(store),
  ],
  card: () => [
    {type: 'boldValue', key: 'processName'},
    {type: 'billno', title: '外发批次', key: 'billNo'},
    {type: 'normal', title: '加工厂', key: 'qzCaption.processVuzavadId'},
    {type: 'boldValue', title: '数量', key: 'totalNum'},
    {
      type: 'bottom',
      seperate: true,
      title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'MM-DD HH:mm'}],
      key: ['qzCaption.recorderId', 'billTime'],
    },
  ],
  menu: ({billNo}) => [
    {title: '分享', icon: Share2, onPress: () => Toast.show(`分享 ${billNo}`)},
    {title: '编辑', icon: PencilLine, onPress: () => Toast.show(`编辑 ${billNo}`)},
  ],
})

const style = {code: 'K8806', name: '圆领短袖上衣', imageUrls: cloths}

const tabs = ['汇总', '下单', '进度', '外发', '接收', '面料', '辅料', '入库'].map(title => ({title, key: title}))

/** A bill list inside another screen, whose own head scrolls along. */
function InOtherScreen() {
  const [place, setPlace] = useState(3)
  return (
    <Page>
      <NavigationHeader titleItem="生产计划单详情" />
      <SentOutList
        header={
          <>
            <Card style={{padding: r(12)}}>
              <ProductLine product={style}>
                <Txt size={12} figures>
                  预计交期 2027-01-18
                </Txt>
              </ProductLine>
            </Card>
            <View style={{margin: 8, marginBottom: 0}}>
              {renderInvFlowTab({items: tabs, selectedIndex: place, onSelect: (_key, index) => setPlace(index)})}
            </View>
          </>
        }
      />
    </Page>
  )
}

const colorsAndSizes = {
  spec1Ids: '1,2,3',
  spec1Names: '黑色,米白,雾霾蓝',
  spec2Ids: '11,12,13,14,15,16',
  spec2Names: 'S,M,L,XL,2XL,3XL',
}

const received = {
  id: 1,
  flag: 1,
  processName: '车缝',
  billNo: 'JS2701010012',
  totalQualifiedNum: 540,
  totalDefectNum: 12,
  totalScrapNum: 1,
  remark: '领口双线，先做黑色',
  billTime: '2027-01-03 16:20:11',
  qzCaption: {processVuzavadId: '南口制衣厂', recorderId: '周敏'},
}

const details = [
  ...[40, 80, 80, 40].map((num, place) => ({spec1Id: 1, spec2Id: 11 + place, num, qualityFlag: 1})),
  ...[40, 60, 60].map((num, place) => ({spec1Id: 2, spec2Id: 11 + place, num, qualityFlag: 1})),
  ...[40, 40, 60].map((num, place) => ({spec1Id: 3, spec2Id: 12 + place, num, qualityFlag: 1})),
  {spec1Id: 1, spec2Id: 12, num: 4, qualityFlag: 2},
  {spec1Id: 2, spec2Id: 11, num: 2, qualityFlag: 2},
  {spec1Id: 2, spec2Id: 12, num: 6, qualityFlag: 2},
  {spec1Id: 3, spec2Id: 16, num: 1, qualityFlag: 3},
]

@store
class ReceivedStore extends DetailStore<typeof received, (typeof details)[number]> {
  protected async read() {
    await pause(300)
    return {code: 0, data: {mainBean: received, details}}
  }
  get tables() {
    return qualityTables(colorsAndSizes, this.lines, this.record)
  }
}

const receivedScreen = (tables: (tables: ReceivedStore['tables']) => ReceivedStore['tables']) =>
  detailScreen(ReceivedStore, {
    title: '委外接收单详情',
    heading: ({store}) => store.record?.processName,
    state: () => ({text: '已入库', tone: 'running'}),
    figures: ({store}) => qualityFigures(store.record),
    facts: () => [
      {type: 'billno', title: '接收批次', key: 'billNo'},
      {type: 'normal', title: '加工厂', key: 'qzCaption.processVuzavadId'},
      {type: 'normal', title: '备注', key: 'remark'},
      {type: 'normal', title: '操作人', key: 'qzCaption.recorderId'},
      {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD HH:mm'},
    ],
    tablesTitle: '接收详情',
    product: () => style,
    tables: ({store}) => tables(store.tables),
    right: () => <TextButton title="编辑" />,
  })

/** Parts of a record behind tabs, one of them a list: all of it scrolls as one page. */
const CutSheet = detailScreen(ReceivedStore, {
  title: '裁床单详情',
  heading: '款式详情',
  facts: () => [{type: 'billno', title: '生产批次', key: 'billNo'}],
  tabs: ({store}) => [
    {title: '下单', tablesTitle: '下单详情', tables: () => store.tables.slice(0, 1)},
    {title: '裁床', list: header => <SentOutList header={header} />},
    {title: '附件', cards: () => [{title: '附件详情', body: <ProductLine product={style} />}]},
  ],
})

const money = [
  {title: '应付金额', value: '1286000.50'},
  {title: '已付金额', value: '942500.00'},
  {title: '待付金额', value: '343500.50', isRed: true},
]

const AllFigures = () => (
  <Page>
    <NavigationHeader titleItem="数字" />
    <ScrollView>
      {[
        [{title: '下单', value: 560, unit: '件'}],
        [
          {title: '外发', value: 560, unit: '件'},
          {title: '已收', value: 429, unit: '件'},
          {title: '加工费', value: '7000.00', unit: '元'},
        ],
        money,
        [
          {title: '下单量', value: 12860, onPress: () => Toast.show('下单明细')},
          {title: '合格量', value: 9425},
          {title: '次品量', value: 0},
          {title: '残品量'},
        ],
      ].map((figures, place) => (
        <Card key={place} style={{padding: r(12)}}>
          <Figures figures={figures} />
        </Card>
      ))}
    </ScrollView>
  </Page>
)

const packages = Array.from({length: 2000}, (_, place) => ({
  id: place,
  packageNo: 1000 + place,
  num: 40 + (place % 7) * 5,
  qualityNum: 38,
  defectNum: place % 3,
  takenTime: '01-03 08:20',
  handInTime: place % 4 ? '' : '01-03 17:45',
  qzCaption: {
    productId: `K88${10 + (place % 40)}`,
    currentProcessId: processes[place % 5]?.name,
    produceFlag: ['未领', '已领', '已交'][place % 3],
    workerId: ['周敏', '李国强', '陈静'][place % 3],
  },
}))

@store
class PackageStore extends PagedStore {
  protected request(query: object) {
    return pageOf(packages, query)
  }
}

const Packages = listScreen(PackageStore, {
  title: '跟包',
  placeholder: '输入款号、款号名称或工人名称搜索',
  columns: () => [
    {title: '款号', key: 'qzCaption.productId', width: 62, isStill: true},
    {title: '包号', key: 'packageNo', width: 52, isStill: true},
    {title: '工序', key: 'qzCaption.currentProcessId', width: 62},
    {
      title: '状态',
      key: 'qzCaption.produceFlag',
      width: 62,
      cell: ({qzCaption: {produceFlag}}) => (
        <Txt color={produceFlag === '未领' ? DefaultTheme.colors.redColor : undefined}>{produceFlag}</Txt>
      ),
    },
    {title: '数量', key: 'num', width: 62},
    {title: '合格品', key: 'qualityNum', width: 62},
    {title: '次品', key: 'defectNum', width: 62},
    {title: '工人', key: 'qzCaption.workerId', width: 62},
    {title: '领包时间', key: 'takenTime', width: 100},
    {title: '交包时间', key: 'handInTime', width: 100},
  ],
  onRow: ({packageNo}) => Toast.show(`包号 ${packageNo}`),
})

const sections = ['生产概况', '款式汇总', '工序外发', '面料总况', '辅料总况'].map((title, place) => ({
  title,
  data: [{id: place, figures: money.map(({title, value}) => ({title, value}))}],
}))

/** Sections whose headings scroll away, below a head that does so too. */
function Sections() {
  const [place, setPlace] = useState(0)
  const options = ['按SPU显示', '按SKU显示']
  return (
    <Page>
      <NavigationHeader titleItem="本厂统计" />
      <RefreshSectionListView
        stickySectionHeadersEnabled={false}
        ListHeaderComponent={
          <View style={{padding: r(12), paddingBottom: 0}}>
            <DropSelector label="显示：" options={options} chosen={place} onSelect={setPlace} />
          </View>
        }
        sections={sections}
        keyExtractor={({id}) => String(id)}
        renderSectionHeader={({title}) => (
          <Txt size={15} bold style={{padding: r(12), paddingBottom: 0}}>
            {title}
          </Txt>
        )}
        renderItem={({item}) => (
          <Card style={{padding: r(12)}}>
            <Figures figures={item.figures} />
          </Card>
        )}
        onHeaderRefresh={() => Toast.show('刷新')}
      />
    </Page>
  )
}

export const lists: Examples = {
  页内单据: InOtherScreen,
  多表详情: receivedScreen(tables => tables),
  六表详情: receivedScreen(tables => [...tables, ...tables.map(table => ({...table, title: `返修${table.title}`}))]),
  数字: AllFigures,
  分栏详情: CutSheet,
  分页表格: Packages,
  分段列表: Sections,
}
