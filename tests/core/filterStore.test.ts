/*
 * Follows a list's filter from single rows to the query it sends. The table checks how rowParams
 * turns one row into parameters; the later tests use a small store whose rows include a code list
 * that arrives asynchronously. Those tests turn on order: what was loaded enters the query once
 * the panel is shown or loadCodes is awaited, and a reset goes back to the laid-out rows rather
 * than to the last edits.
 */
import {describe, expect, test, vi} from 'vitest'
import {
  chooseRow,
  codeListRow,
  dateRangeRow,
  type FilterOption,
  isDisabledRow,
  isVoidRow,
  rowParams,
  type SearchFilterRow,
  SearchFilterStore,
  SearchType,
} from '@/component/lists/search-filter-store'
import {CacheSvc} from '@/core/cacheSvc'
import {container} from '@/core/inject'
import {store} from '@/core/store'

const {SearchTypeDate, SearchTypeRange, SearchTypeMutilSelect, SearchTypeSingleSelect, SearchTypeChoose} = SearchType
/**
 * Two options are selected on purpose: a single choice sends only the first, "0", while a multiple
 * choice joins both as "0,1".
 */
const options: FilterOption[] = [
  {title: '全部', isSelectedAll: true},
  {title: '未收', paramValue: '0', isSelected: true},
  {title: '部分', paramValue: '1', isSelected: true},
]

// A range adds Gte and Lte to its key. A last day gets 23:59:59 so that the whole day counts, and
// an empty end sends nothing. The value "0" must not be mistaken for an empty one, whereas "全部"
// has no value to send.
test.each<[string, Partial<SearchFilterRow>, object]>([
  [
    'days',
    {type: SearchTypeDate, start: '2024-05-01', end: '2024-05-31'},
    {xGte: '2024-05-01', xLte: '2024-05-31 23:59:59'},
  ],
  ['a first day only', {type: SearchTypeDate, start: '2024-05-01'}, {xGte: '2024-05-01'}],
  ['no days', {type: SearchTypeDate, start: '', end: ''}, {}],
  ['a lowest value', {type: SearchTypeRange, start: '10'}, {xGte: '10'}],
  ['an option whose value is "0"', {type: SearchTypeSingleSelect, data: options}, {x: '0'}],
  ['"全部"', {type: SearchTypeSingleSelect, data: [{title: '全部', isSelected: true}]}, {}],
  ['several options', {type: SearchTypeMutilSelect, data: options}, {x: '0,1'}],
  ['no options', {type: SearchTypeMutilSelect}, {}],
  ['a chosen record', {type: SearchTypeChoose, value: '张三', paramValue: '12'}, {x: '12'}],
  ['a record without an id', {type: SearchTypeChoose, value: '张三', paramValue: ''}, {}],
])('a row sends %s', (_, row, expected) => {
  expect(rowParams({key: 'x', title: '', type: SearchTypeDate, ...row})).toEqual(expected)
})

/**
 * A filter with two layouts: the provider row is there only if showsProvider is true when
 * setUpSearchData runs. The list of codes names 0 and 1 as chosen, out of the three that the cache
 * service returns.
 */
@store
class PurchaseFilter extends SearchFilterStore {
  showsProvider = false

  setUpSearchData() {
    this.setRows([
      {...dateRangeRow('billTime'), start: '2024-05-01', end: ''},
      isVoidRow(),
      codeListRow('receiptFlags', '入库状态', 'domainReceiptFlag', [0, 1]),
      ...(this.showsProvider ? [chooseRow('traderId', '供应商', 'provider')] : []),
    ])
  }
  showProvider() {
    this.showsProvider = true
  }
}

describe('the filter of a list', () => {
  const codes = [0, 1, 2].map(code => ({code, value: `状态${code}`}))
  // Registered in the container before a filter is built, so the stores get these codes instead of
  // asking a server.
  container.registerInstance(CacheSvc, {fetchDirectCodes: async () => codes} as any)
  // setImmediate fires after the pending promise callbacks, by which time the codes have been
  // delivered.
  const arrived = () => new Promise(setImmediate)
  // Nobody has chosen the days: unfinished business from before them belongs to the list.
  const firstQuery = {billTimeGte: '2024-05-01', proposedDays: 'billTime', flag: '1'}
  // Codes 0 and 1 are chosen from the start, so once the list is there the query gains
  // receiptFlags "0,1".
  const fullQuery = {...firstQuery, receiptFlags: '0,1'}

  test('has rows from the start, and all of them once its panel was shown', async () => {
    const filter = new PurchaseFilter()
    expect(filter.getParam()).toEqual(firstQuery)
    filter.showProvider()
    await arrived()
    expect(filter.getParam(), 'what was loaded waits for the panel').toEqual(firstQuery)
    filter.onPanelShow()
    expect(filter.getParam()).toEqual(fullQuery)
    expect(filter.sections.at(-1)).toMatchObject({key: 'traderId', placeholder: '选择供应商'})
  })

  test('applies every edit at once, and goes back to the same rows however often', async () => {
    const filter = new PurchaseFilter()
    await arrived()
    filter.onPanelShow()
    // The second round shows that the reset restores rows untouched by the first round's edits.
    for (const picked of ['-1', '1']) {
      // The options are changed in place here, while the days below replace their whole row in the
      // map; the query must follow both ways of editing.
      for (const option of filter.rowsMap.get('flag')?.data ?? []) option.isSelected = option.paramValue === picked
      const days = filter.rowsMap.get('billTime')
      filter.rowsMap.set('billTime', {...days, start: '2024-06-01'} as SearchFilterRow)
      expect(filter.getParam()).toMatchObject({flag: picked, billTimeGte: '2024-06-01'})
      filter.saveCacheData()
      // Showing the panel after saving must keep the picked flag; only the reset below brings back
      // the first choice.
      filter.onPanelShow()
      expect(filter.getParam()).toMatchObject({flag: picked})
      filter.onRestDataFromCache()
      expect(filter.getParam()).toEqual(fullQuery)
    }
  })

  test('has code lists also where they come after its panel, or before the first load', async () => {
    const shown = new PurchaseFilter()
    shown.onPanelShow()
    // The panel is already open but the codes are still on their way, so the query does without
    // them; they join it on arrival, without the panel being shown again.
    expect(shown.getParam()).toEqual(firstQuery)
    await arrived()
    expect(shown.getParam()).toEqual(fullQuery)
    shown.onRestDataFromCache()
    expect(shown.getParam()).toEqual(fullQuery)

    const asked = new PurchaseFilter()
    await asked.loadCodes()
    expect(asked.getParam()).toEqual(fullQuery)
  })

  test('asks again for a code list that was lost, and says so where the first load needs it', async () => {
    // The container hands out the instance registered above, so the spy reaches the store's own
    // calls. Only the first answer is empty; later calls get the real codes.
    const lists = vi.spyOn(container.resolve(CacheSvc), 'fetchDirectCodes').mockResolvedValueOnce([])
    const filter = new PurchaseFilter()
    // An empty list counts as a failed load. Going on would send a query without receiptFlags,
    // which asks for something else than the panel shows.
    await expect(filter.loadCodes()).rejects.toThrow('请检查网络后重试')
    filter.onPanelShow()
    await arrived()
    expect(filter.getParam()).toEqual(fullQuery)
    lists.mockRestore()
  })

  test('goes back to the rows of the tab that is shown', async () => {
    const filter = new PurchaseFilter()
    await arrived()
    filter.onPanelShow()
    filter.showProvider()
    // After showsProvider changes, the rows are laid out again, and the reset must return to this
    // layout, not to the one from before the change.
    filter.layOutAnew()
    filter.onRestDataFromCache()
    expect(filter.sections.at(-1)?.key).toBe('traderId')
  })

  test('asks on another tab for what its panel shows there, also after all days were shown', async () => {
    const filter = new PurchaseFilter()
    await filter.loadCodes()
    // Widening alters the query, and laying out anew must undo that without losing the codes
    // already loaded.
    filter.widen()
    expect(filter.getParam()).not.toEqual(fullQuery)
    filter.layOutAnew()
    expect(filter.getParam()).toEqual(fullQuery)
  })

  test('takes rows from outside its panel', () => {
    const filter = new PurchaseFilter()
    // The disabled row uses the key "flag" too, which the void row already holds, so it is passed
    // over.
    filter.addFilterParams([chooseRow('invId', '仓库', 'fabricInv'), {...isDisabledRow(), title: '是否停用'}])
    // The id goes into the query; the name is only for showing.
    filter.changeParam('invId', '9', '一号仓')
    expect(filter.getParam()).toEqual({...firstQuery, invId: '9'})
    expect(filter.rowsMap.get('flag')?.title, 'a key that is taken stays').toBe('是否作废')
    filter.deleteFilterParam(['invId', 'billTime'])
    // Removing a date row also takes proposedDays out of the query, not just its bounds.
    expect(filter.getParam()).toEqual({flag: '1'})
  })

  test('keeps one row a key, the later one at the first one’s place', () => {
    const filter = new PurchaseFilter()
    // In contrast to addFilterParams, a repeated key in setRows lets the later row win, but at the
    // earlier one's position. The disabled row therefore stands first, before the dates.
    filter.setRows([isVoidRow(), dateRangeRow('billTime'), isDisabledRow({withAll: true})])
    filter.handleSearchData()
    expect(filter.sections.map(row => row.title)).toEqual(['是否停用', '时间范围'])
  })
})
