/*
 * Screens for trying the choosers, the search filter and the category tree. Each button runs one
 * async action, waits for the user's choice and prints the result as text on the page. Both
 * screens install canned server answers through useFactoryAnswers while they are mounted, so the
 * choosers have data to list. The filter store is a single module-level object, opened and then
 * read by the same action.
 */
import {useState} from 'react'
import {View} from 'react-native'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ClassTreeView, chooseCategory} from '@/component/choosers/class-tree-view'
import {chooseMany, chooseOne} from '@/component/choosers/common-choose-view'
import {chooseRow, dateRangeRow, eitherRow, SearchFilterStore, SearchType} from '@/component/lists/search-filter-store'
import {openFilter} from '@/component/lists/search-filter-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {store} from '@/core/store'
import {pickProcessor} from '@/partner/processor'
import {useFactoryAnswers} from './choosersData'
import type {Examples} from './frame'

/**
 * A search filter with a row for many of the SearchType kinds, so that one panel shows them side
 * by side.
 */
@store
class PlanFilter extends SearchFilterStore {
  /**
   * The row order here is the order passed to setRows. Options carry string paramValues, and two
   * rows mark a starting choice with isSelected: 全部 for the production state and 交货日期 for the
   * sort.
   */
  setUpSearchData() {
    this.setRows([
      dateRangeRow('billTime'),
      {
        key: 'produceFlags',
        type: SearchType.SearchTypeMutilSelect,
        title: '生产状态',
        data: [
          {title: '全部', isSelectedAll: true, isSelected: true},
          {title: '未生效', paramValue: '0'},
          {title: '生产中', paramValue: '1'},
          {title: '部分入库', paramValue: '2'},
        ],
      },
      eitherRow('urgent', '是否加急', [
        {title: '是', paramValue: '1'},
        {title: '否', paramValue: '0'},
      ]),
      chooseRow('providerId', '供应商', 'fabricprovider'),
      {
        key: 'processIds',
        type: SearchType.SearchTypeMutilSelectChoose,
        title: '工序',
        chooseConfig: {title: '工序', key: 'process'},
      },
      {key: 'classId', type: SearchType.SearchTypeCategory, title: '类别', placeholder: '选择类别'},
      {key: 'price', type: SearchType.SearchTypeRange, title: '成本价'},
      {key: 'batchNo', type: SearchType.SearchTypeInput, title: '批次号'},
      {
        key: 'sort',
        type: SearchType.SearchTypeDropDown,
        title: '排序',
        dropDownDatas: [
          {name: '交货日期', paramValue: 'deliverDate', isSelected: true},
          {name: '下单时间', paramValue: 'billTime'},
        ],
      },
      {key: 'styleId', type: SearchType.SearchTypeSearchDropDown, title: '款式', placeholder: '输入款号或名称'},
    ])
  }
}

const styles = ['K8806 圆领短袖上衣', 'K8813 牛仔直筒长裤', 'K8820 连帽卫衣加绒款', 'K8831 碎花连衣裙']

/**
 * One instance for the life of the module, so leaving the screen and coming back opens the same
 * store and not a fresh one.
 */
const filter = new PlanFilter()
/**
 * Keeps the styles containing the typed text, with upper and lower case distinct: 'K88' keeps all
 * four, '牛仔' only K8813. The first argument is not needed for this.
 */
const suggestionsFor = (_: unknown, text: string) =>
  styles.filter(name => name.includes(text)).map((name, id) => ({name, paramValue: String(id)}))

/**
 * The key is the button title, the function the question to ask. An action resolves to something
 * printable.
 */
const actions: Record<string, () => Promise<unknown>> = {
  // The optional chaining covers a chooser that closes without a choice: the action then resolves
  // to undefined instead of throwing.
  选择供应商: async () => (await chooseOne({type: 'fabricprovider', title: '选择供应商'}))?.name,
  选择仓库: async () => (await chooseOne({type: 'fabricInv', title: '选择仓库', initialValue: 2}))?.name,
  // Several choices become one string of names, joined with commas by the default separator of
  // join.
  选择工序: async () =>
    (await chooseMany({type: 'process', title: '选择工序', initialValue: '4', addHandler: () => {}}))
      ?.map(({name}) => name)
      .join(),
  // The empty object lets the destructuring work when nothing was picked; name is then undefined
  // and is returned as it is, without being pasted into a text with processorTypeId.
  选择加工厂或工人: async () => {
    const {name, processorTypeId} = (await pickProcessor({processId: '4', processItem: {processName: '车缝'}})) ?? {}
    return name && `${name} ${processorTypeId}`
  },
  选择类别: async () => (await chooseCategory())?.name,
  // getParam is read only once openFilter has resolved to something truthy; otherwise the page
  // shows 未确认.
  筛选: async () => ((await openFilter(filter, {suggestionsFor})) ? JSON.stringify(filter.getParam()) : '未确认'),
}

/**
 * Draws a button per action and one line for the latest answer. String() makes any result
 * printable, so a dismissed chooser appears as the word undefined.
 */
function Choosers() {
  useFactoryAnswers()
  const [answer, setAnswer] = useState('')
  return (
    <Page>
      <NavigationHeader titleItem="选择" />
      <View
        style={{
          margin: 8,
          padding: 12,
          gap: 12,
          borderRadius: 8,
          backgroundColor: DefaultTheme.colors.primaryBackgroundColor,
        }}
      >
        {Object.entries(actions).map(([title, ask]) => (
          <PrimaryButton key={title} plain title={title} onPress={async () => setAnswer(String(await ask()))} />
        ))}
        <Txt aria-label="结果">{answer}</Txt>
      </View>
    </Page>
  )
}

/**
 * Shows the category tree as part of the page instead of as a dialog. It needs the canned answers
 * as well, since the hook works only while the screen that calls it is mounted.
 */
function Categories() {
  useFactoryAnswers()
  return (
    <Page>
      <NavigationHeader titleItem="类别管理" />
      <ClassTreeView isModal={false} />
    </Page>
  )
}

export const choosers: Examples = {选择: Choosers, 类别: Categories}
