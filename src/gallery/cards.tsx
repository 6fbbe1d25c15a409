/*
 * Demo screens for bill cards: a short list, a list of two thousand, a detail card and cards with
 * check marks. They draw on one sample record, payable, and mostly on one set of row configs,
 * which name the fields to show by key. Copies of the record with another id or number stand for
 * further bills. Taps, swipes and operations only raise a Toast, and the one piece of changing
 * state is the set of checked ids.
 */
import ArrowDownToLine from 'lucide-react-native/icons/arrow-down-to-line'
import FilePlus from 'lucide-react-native/icons/file-plus'
import PackageOpen from 'lucide-react-native/icons/package-open'
import PencilLine from 'lucide-react-native/icons/pencil-line'
import Printer from 'lucide-react-native/icons/printer'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Page} from '@/component/basics/page'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme} from '@/component/basics/theme'
import {Toast} from '@/component/dialogs/toast'
import {BillListItemView, type BillRowConfig} from '@/component/lists/bill-list-item-view'
import {BillNoView} from '@/component/lists/bill-no-view'
import {RefreshListView, RefreshState} from '@/component/lists/refresh-list-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import type {Examples} from './frame'

/**
 * Amounts are strings and agree with one another: 12860.50 less 8000.00 leaves 4860.50. The names
 * sit one level down in qzCaption, which row configs reach with dotted keys such as
 * 'qzCaption.traderId'.
 */
const payable = {
  id: 1,
  billNo: 'YF27010012',
  billTime: '2027-01-03 16:20:11',
  billMoney: '12860.50',
  paidMoney: '8000.00',
  restMoney: '4860.50',
  remark: '领口双线，先做黑色，余下的米白和雾霾蓝等面料到齐后再一起送来',
  qzCaption: {traderId: '南口制衣厂', staffId: '周敏', billType: '加工费'},
}

/**
 * Titles and keys pair up by position, so 操作人 goes with staffId and 操作时间 with billTime. Adding to
 * or reordering one array means doing the same to the other.
 */
const foot: BillRowConfig = {
  type: 'bottom',
  seperate: true,
  title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
  key: ['qzCaption.staffId', 'billTime'],
}

/**
 * Kept outside the components so that the list, the long list and the checkable cards share one
 * array, and rendering two thousand cards does not build it again for each. The amounts row pairs
 * its three titles with three keys by position, as foot does.
 */
const payableRows: BillRowConfig[] = [
  {type: 'billno', title: '批次', key: 'billNo'},
  {type: 'normal', title: '供应商', key: 'qzCaption.traderId'},
  {
    type: 'normal',
    title: [
      {title: '总额', type: 'boldValue'},
      {title: '已付', type: 'boldValue'},
      {title: '未付', type: 'boldValue', valueStyle: {color: DefaultTheme.colors.redColor}},
    ],
    key: ['billMoney', 'paidMoney', 'restMoney'],
  },
  foot,
]

/**
 * The order matters: the second card in List takes items.slice(3), which leaves 编辑 and 打印. An item
 * inserted before those two would shift what that card offers.
 */
const opers = {
  items: [
    {title: '入库', key: 'in', icon: ArrowDownToLine},
    {title: '领料', key: 'take', icon: PackageOpen},
    {title: '补单', key: 'add', icon: FilePlus},
    {title: '编辑', key: 'edit', icon: PencilLine},
    {title: '打印', key: 'print', icon: Printer},
  ],
  // Gets the key of the operation, so tapping 入库 shows 'in'.
  handler: (key: string) => Toast.show(key),
}

/**
 * Three variants of one card: a full one with swipe and operations, a voided one with a state text
 * and fewer operations, and one whose first row is drawn by renderCustome in place of a configured
 * layout.
 */
const List = () => (
  <Page>
    <NavigationHeader titleItem="应付账款" />
    <ScrollView style={{flex: 1}}>
      <BillListItemView
        data={payable}
        rowConfigs={payableRows}
        onItemClick={() => Toast.show('打开')}
        swipeItems={[{text: '作废', onPress: () => Toast.show('已作废')}]}
        opers={opers}
      />
      <BillListItemView
        data={{...payable, billNo: 'YF27010011'}}
        rowConfigs={payableRows}
        billStateInfo={{text: '已作废'}}
        onItemClick={() => Toast.show('打开')}
        opers={{...opers, items: opers.items.slice(3)}}
      />
      <BillListItemView
        hideLine
        data={payable}
        rowConfigs={[
          {type: 'custome', key: 'qzCaption.traderId'},
          {type: 'boldValue', title: '未付', key: 'restMoney', valuePrefix: '¥'},
        ]}
        renderCustome={() => (
          <View style={{flexDirection: 'row', justifyContent: 'space-between'}}>
            <BillNoView billNoTitle="生产批次" billNo="SC26120310" />
            <Tag text="部分入库" tone="running" />
          </View>
        )}
      />
    </ScrollView>
  </Page>
)

/**
 * Built once at load. Ids run from 0 to 1999 and numbers from YF27011000 to YF27012999, so both
 * are unique. The spread is shallow: all rows share one qzCaption object, and changing it through
 * one row would change it for every row.
 */
const many = Array.from({length: 2000}, (_, place) => ({...payable, id: place, billNo: `YF2701${place + 1000}`}))

/**
 * The whole array is handed over at once, hence the fixed NoMoreData state. The numeric id is
 * turned into a string for keyExtractor.
 */
const LongList = () => (
  <Page>
    <NavigationHeader titleItem="两千张单据" />
    <RefreshListView
      data={many}
      refreshState={RefreshState.NoMoreData}
      keyExtractor={({id}) => String(id)}
      renderItem={({item}) => (
        <BillListItemView
          data={item}
          rowConfigs={payableRows}
          onItemClick={() => Toast.show('打开')}
          swipeItems={[{text: '作废', onPress: () => Toast.show('已作废')}]}
          opers={opers}
        />
      )}
    />
  </Page>
)

/**
 * Shows one record in full, each field on its own row, followed by BillNoView with its title,
 * border and copy options varied.
 */
const Detail = () => (
  <Page>
    <NavigationHeader titleItem="单据明细" />
    <BillListItemView
      data={payable}
      billStateInfo={{text: '已作废'}}
      rowConfigs={[
        {type: 'header', title: '单据详情'},
        {type: 'billno', title: '接收批次', key: 'billNo'},
        {type: 'normal', title: '加工厂', key: 'qzCaption.traderId'},
        {type: 'boldValue', title: '金额', key: 'billMoney', valuePrefix: '¥'},
        {type: 'normal', title: '备注', key: 'remark'},
        {type: 'normal', title: '操作人', key: 'qzCaption.staffId'},
        {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD HH:mm'},
      ]}
    />
    <Card style={{padding: 12, gap: 8}}>
      <BillNoView billNo="SC26120310" />
      <BillNoView billNoTitle="委外批次" billNo="WF27010005" isBorder showLineView={false} />
      <BillNoView billNo="SC26120310" hideTitle hideCopy />
    </Card>
  </Page>
)

/**
 * The cards hold no check state themselves: isChecked is worked out from the ids kept here, and
 * onCheck only reports the tap. Each card gets its own id and number, so id 3 becomes YF27010013.
 */
function Choosing() {
  // Ids of the checked bills, with the second one checked at the start.
  const [checked, setChecked] = useState<number[]>([2])
  // Works from the previous state, so quick taps in a row do not overwrite each other. From [2],
  // toggling 3 gives [2, 3], and toggling 2 then gives [3]. Each change makes a new array, which
  // React needs to notice it.
  const toggle = (id: number) =>
    setChecked(before => (before.includes(id) ? before.filter(other => other !== id) : [...before, id]))
  return (
    <Page>
      <NavigationHeader titleItem="选择单据" />
      {[1, 2, 3].map(id => (
        <BillListItemView
          key={id}
          showCheck
          isChecked={checked.includes(id)}
          onCheck={() => toggle(id)}
          data={{...payable, id, billNo: `YF2701001${id}`}}
          rowConfigs={payableRows}
        />
      ))}
    </Page>
  )
}

export const cards: Examples = {单据卡片: List, 两千张单据: LongList, 详情卡片: Detail, 勾选单据: Choosing}
