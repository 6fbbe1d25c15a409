/*
 * Sample order bills built on billScreen, with one store class behind each of them. Generated
 * lines go into the store through record; rows and table cells change them through the store's
 * methods, and the save button's label reads the total back from it. Saving ends in a simulated
 * write, so no server is involved. Two bills draw their lines as cards, and the third draws them
 * as an editable table.
 */
import {observer} from 'mobx-react-lite'
import {useMemo} from 'react'
import {View} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {chooseRow, inputRow} from '@/component/forms/form-store'
import {NumberField} from '@/component/forms/number-field'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {BillStore, billScreen} from '@/component/screens/bill-screen'
import type {SaveRequest} from '@/component/screens/edit-screen'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import type {Examples} from './frame'

const colors = ['黑色', '米白', '雾霾蓝', '酒红', '卡其']
const sizes = ['S', 'M', 'L', 'XL']

type Line = {id?: number; color: string; size: string; num?: string; price?: string}

/**
 * Sizes run fastest and colours change every four lines. Place 5 gives floor(5 / 4) = 1, so 米白,
 * and 5 % 4 = 1, so M, with a num of 20 + 0 * 10 = 20. After 20 lines the colour and size pairs
 * repeat, while id goes on counting from 1 and stays unique.
 */
const lines = (count: number): Line[] =>
  Array.from({length: count}, (_, place) => ({
    id: place + 1,
    color: colors[Math.floor(place / sizes.length) % colors.length] ?? '',
    size: sizes[place % sizes.length] ?? '',
    num: String(20 + (place % 5) * 10),
    price: '38.5',
  }))

/**
 * Quantity times price through numberUtil, so '20' at '38.5' gives 770. A num that is not a number
 * yields 0, and a missing price counts as 0.
 */
const amount = ({num, price}: Line) => (numberUtil.isNumber(num) ? numberUtil.accMul(num, price ?? 0) : 0)

/**
 * Supplies what this kind of bill adds to BillStore: the labelled number fields, a name for each
 * line, the header rows and the write.
 */
@store
class OrderStore extends BillStore<string, Line> {
  /**
   * The keys are field names of Line, the values the labels shown for them.
   */
  protected numbers = {num: '数量', price: '单价'}
  protected nameOf({color, size}: Line) {
    return `${color} ${size}`
  }
  /**
   * The group '发货' on the last row is the same string that order passes as lastGroup, so the two
   * must be changed together.
   */
  protected rows() {
    return [
      chooseRow('clientId', '客户', {id: 1, name: '云裳服饰'}, {isRequired: true}),
      inputRow('remark', '备注'),
      chooseRow('productInv', '直接发货', {}, {placeholder: '请选择发货仓库，不选则不发货', group: '发货'}),
    ]
  }
  /**
   * Waits 400 ms and answers with code 0, keeping nothing. val is the number of lines sent, so
   * saving the six-line bill unchanged gives 6; jsonParam.details has to be an array.
   */
  protected async write({jsonParam}: SaveRequest) {
    await new Promise(resolve => setTimeout(resolve, 400))
    return {code: 0, data: {id: 1, val: jsonParam.details.length, ver: 1}}
  }
  /**
   * Worked out on each read instead of being stored, so the save labels have no second copy of the
   * total to keep in step.
   */
  get totalNum() {
    return this.total('num')
  }
}

/**
 * Builds a whole bill screen whose record starts with count lines. Each call makes a separate
 * screen from the same OrderStore class.
 */
const order = (count: number) =>
  billScreen(OrderStore, {
    title: '销售订单',
    // A function, so each call generates new line objects and edits to one record cannot show up
    // in the next.
    record: () => ({start: {mainBean: {}, details: lines(count)}}),
    lastGroup: '发货',
    save: ({store}) => `保存（${store.totalNum}）`,
    saved: '保存成功!',
    closes: false,
    otherSave: {title: '结算', question: '确认结算吗？', saved: '结算成功!'},
    lines: {
      title: '款式信息',
      add: {title: '选择款式', open: ({store}) => store.addLines([{color: '藏青', size: 'M'}])},
      // A line with a quantity returns a question to ask before removal; one whose num is missing
      // or empty returns undefined. The string '0' is not empty, so it asks too.
      removal: ({num}) => (num ? '确认删除吗?' : undefined),
      // Edits address the line by its place, not its id, because lines added through 选择款式 carry no
      // id.
      row: (line, place, {store}) => (
        <View style={{padding: r(12), gap: 8}}>
          <View style={{flexDirection: 'row', justifyContent: 'space-between'}}>
            <Txt bold>
              {line.color} {line.size}
            </Txt>
            <Txt figures color={DefaultTheme.colors.priceColor}>
              ¥{amount(line)}
            </Txt>
          </View>
          <View style={{flexDirection: 'row', flexWrap: 'wrap', gap: 12}}>
            <NumberField title="数量" unit="件" value={line.num} onChange={num => store.changeLine(place, {num})} />
            <NumberField title="单价" value={line.price} onChange={price => store.changeLine(place, {price})} />
          </View>
        </View>
      ),
    },
  })

/**
 * Keys are field names of Line. Only num has batchEdit, which is why the table's batch handler can
 * write its value straight to num; a second batch column would need a handler that tells them
 * apart.
 */
const columns: GroupColumn<Line>[] = [
  {key: 'color', title: '颜色', width: 80},
  {key: 'size', title: '尺码', width: 70},
  {key: 'num', title: '数量', width: 90, type: 'input', keyboardType: 'numeric', batchEdit: true},
  {key: 'price', title: '单价', width: 90, type: 'input', keyboardType: 'numeric'},
]

/** Its `config` is made once, and its fields write into the bill's own lines. */
const LinesTable = observer(({store}: {store: OrderStore}) => {
  // The memo depends on the identity of the lines array: a different array makes a new config,
  // while a change inside the same array leaves the config as it was.
  const {lines} = store
  const config = useMemo(() => ({uiConfig: columns, rows: lines}), [lines])
  return (
    <GroupByView
      config={config}
      manageKeyBoard={false}
      onBatchValueChange={num => store.changeAll({num})}
      onDelete={store.removeLine}
    />
  )
})

/**
 * Same store as the card bills, but the lines are drawn below the form by LinesTable, so no lines
 * option is given.
 */
const Table = billScreen(OrderStore, {
  title: '表格单据',
  // Twelve lines make three full colours of four sizes each.
  record: () => ({start: {mainBean: {}, details: lines(12)}}),
  below: ({store}) => <LinesTable store={store} />,
  save: ({store}) => `确认（${store.totalNum}）`,
  saved: '保存成功!',
})

/**
 * With 300 lines the 20 colour and size pairs come round 15 times, which makes 长单据 a test of a
 * long bill.
 */
export const bills: Examples = {单据: order(6), 长单据: order(300), 表格单据: Table}
