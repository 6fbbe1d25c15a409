/*
 * Four demo screens for bars that sit above content: tab strips, a bill filter bar, a date filter
 * with figures, and a sorting and searching bar. The screens share no state. What the user picks
 * either lands in a screen's own useState, to be drawn again, or goes straight into a Toast, so
 * nothing is loaded or filtered here. The exported map at the end ties a Chinese label to each
 * screen component.
 */
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Page} from '@/component/basics/page'
import {Tabs} from '@/component/basics/tabs'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {DropDownList} from '@/component/choosers/drop-down-list'
import {SheetHeader} from '@/component/dialogs/sheet-header'
import {Toast} from '@/component/dialogs/toast'
import {BillFilterBar, type FilterHeaderItem} from '@/component/lists/bill-filter-bar'
import {DateFilterView, RendItem} from '@/component/lists/date-filter-view'
import {renderInvFlowTab} from '@/component/lists/inv-flow-tab'
import {SortSearchFilterBar} from '@/component/lists/sort-search-filter-bar'
import {NavigationHeader} from '@/component/screens/navigation-header'
import type {Examples} from './frame'

/**
 * Turns plain titles into the items Tabs takes, using the position as a string key. For example,
 * tabs('外发', '接收') gives keys '0' and '1'. Keys therefore follow the order of the arguments, and
 * repeated titles still get distinct keys.
 */
const tabs = (...titles: string[]) => titles.map((title, place) => ({key: String(place), item: {title}}))
/**
 * Matched by index to the four titles of the second strip, so 全部 shows 24 and 未生效 shows 5. A fifth
 * title would get an empty badge until a number is added here.
 */
const counts = [24, 5, 19, 5]

/**
 * Shows Tabs inside a navigation title, with badges, with more titles than the others, with page
 * content as children, and inside a sheet header. The strip with nine processes is the one driven
 * from outside, through activeItemIndex and onTabItemClick; the others are given no active index.
 * In the strip with children, the three texts stand in the same order as the three titles and the
 * three widths, so a new tab needs an entry in each.
 */
function TabStrips() {
  // Index of the chosen process, starting at 裁剪. The setter is passed directly as the click
  // handler, so the first argument of onTabItemClick becomes the new index.
  const [place, setPlace] = useState(0)
  return (
    <Page>
      <NavigationHeader
        titleItem={
          <Tabs
            items={tabs('外发', '接收')}
            underlineStyle={{width: 30}}
            tabContainerStyle={{borderBottomWidth: 0}}
            tabItemStyle={{paddingHorizontal: 16}}
          />
        }
      />
      <Tabs
        items={tabs('全部', '未生效', '生产中', '已延期')}
        tabContainerStyle={{alignItems: 'flex-start'}}
        renderItemBadgeView={(_item, _key, index) => (
          <Txt size={11} figures color={DefaultTheme.colors.tertiaryInfoColor} style={{marginLeft: 3}}>
            {counts[index]}
          </Txt>
        )}
      />
      <View style={{height: 8}} />
      <Tabs
        items={tabs('裁剪', '印花', '车缝', '锁眼', '钉扣', '水洗', '后整', '质检', '包装')}
        activeItemIndex={place}
        onTabItemClick={setPlace}
        underlineStyle={{width: 30}}
      />
      <View style={{height: 8}} />
      <Tabs
        items={tabs('合格品', '次品', '残品')}
        contentContainerStyle={{height: 120, backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}
        itemWidths={[125, 125, 125]}
      >
        {['合格品 240 件', '次品 6 件', '残品 1 件'].map(text => (
          <Txt key={text} style={{padding: 12}}>
            {text}
          </Txt>
        ))}
      </Tabs>
      <View style={{marginTop: 8, backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}>
        <SheetHeader
          titleView={<Tabs items={tabs('工序', '流程')} underlineStyle={{width: 30}} />}
          onClose={() => {}}
        />
      </View>
    </Page>
  )
}

/**
 * Read once when the module loads, so the preset date filter keeps that year for as long as the
 * app runs, even past New Year.
 */
const year = new Date().getFullYear()
const billFilters: FilterHeaderItem[] = [
  {key: 'type', type: 'bottomchoose', source: ['全部类型', '采购入库', '采购退货', '加工费', '账款调整', '付款']},
  {key: 'invId', type: 'bottomchoose', title: '仓库', source: ['全部仓库', '成品仓', '东厂二楼仓库']},
  {key: 'date', type: 'date', value: {mode: 'yearmonth', data: {year, month: 2}}},
]

/**
 * The filters come from a module constant, so every render passes the same array. Choosing a
 * filter or searching only raises a Toast; a real screen would reload its list in those two
 * handlers.
 */
const BillFilters = () => (
  <Page>
    <NavigationHeader titleItem="账户流水" />
    <BillFilterBar
      filterItems={billFilters}
      filterItemSelectItem={() => Toast.show('重新加载')}
      searchHandler={text => Toast.show(`搜索 ${text}`)}
      placeholder="输入单号搜索"
    />
  </Page>
)

/**
 * Puts a date filter above two rows of figures. Counts are given as numbers and money as strings,
 * which keeps the trailing zeros: 1286000.50 less 942500.00 leaves '343500.50', where a number
 * would print as 343500.5. The figures are fixed and do not change with the chosen dates.
 */
function Statistics() {
  // Text of the chosen range, written as start 至 end. It stays empty until DateFilterView first
  // calls onSelectDate.
  const [days, setDays] = useState('')
  const [place, setPlace] = useState(0)
  return (
    <Page>
      <NavigationHeader titleItem="生产统计" />
      <DateFilterView onSelectDate={(start, end) => setDays(`${start} 至 ${end}`)} />
      <RendItem
        contentArray={[
          {title: '下单数量', count: 12860},
          {title: '入库数量', count: 9425},
          {title: '次品', count: 37},
        ]}
      />
      <RendItem
        contentArray={[
          {title: '应付金额', count: '1286000.50'},
          {title: '已付金额', count: '942500.00'},
          {title: '待付金额', count: '343500.50'},
        ]}
      />
      <View style={{margin: 8}}>
        {renderInvFlowTab({
          items: [
            {title: '库存', key: 'inv'},
            {title: '流水', key: 'invflow'},
          ],
          selectedIndex: place,
          // The selection is held by position, so the key is ignored; reordering the two items
          // would change which one index 0 selects.
          onSelect: (_key, index) => setPlace(index),
        })}
      </View>
      <Txt style={{padding: 12}}>{days}</Txt>
    </Page>
  )
}

/**
 * Combines a menu in the title bar, a sort and search bar with quick filters, and a text-labelled
 * drop-down. The 128 in the title is fixed text, not a count of anything held here.
 */
const Sorting = () => (
  <Page>
    <NavigationHeader
      titleItem="款式管理(128)"
      rightItem={
        <DropDownList
          source={Ellipsis}
          items={[
            {title: '批量停用', key: 'disable'},
            {title: '批量启用', key: 'enable'},
          ]}
          onItemClickAtIndex={(_place, {title}) => Toast.show(title)}
        />
      }
    />
    <SortSearchFilterBar
      sortSource={['默认排序', '按创建时间(最早)', '按创建时间(最晚)', '按款号']}
      sortHandler={place => Toast.show(`排序 ${place}`)}
      searchHandler={text => Toast.show(`搜索 ${text}`)}
      placeholder="输入款号、名称搜索"
      quickFilter={{
        source: ['全部类别', '上衣', '裤子', '裙子', '外套', '毛衫', '童装', '内衣', '配件'],
        // Receives a position in the source list above, not the category name, so the Toast shows
        // a number.
        onSelect: place => Toast.show(`类别 ${place}`),
      }}
      filterView={
        <ScrollView style={{backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}>
          <Txt style={{padding: 12}}>筛选条件</Txt>
        </ScrollView>
      }
    />
    <View style={{padding: 12, alignItems: 'flex-start'}}>
      <DropDownList content="新增配置" items={[{title: '蓝牙打印机'}]} onItemClickAtIndex={() => {}} />
    </View>
  </Page>
)

export const bars: Examples = {标签栏: TabStrips, 单据筛选: BillFilters, 统计日期: Statistics, 排序搜索: Sorting}
