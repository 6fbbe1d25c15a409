// @vitest-environment happy-dom
import {act, cleanup, fireEvent, render, screen, waitFor, within} from '@testing-library/react'
import {setStringAsync} from 'expo-clipboard'
import {observable} from 'mobx'
import {SafeAreaProvider} from 'react-native-safe-area-context'
import {afterEach, expect, test, vi} from 'vitest'
import {panelSize} from '@/component/choosers/drop-down-list'
import {OverlayHost} from '@/component/dialogs/overlay'
import {BillListItemView, type BillRowConfig} from '@/component/lists/bill-list-item-view'
import {BillNoView} from '@/component/lists/bill-no-view'
import {ProductLine} from '@/component/pictures/product-line'

// A phone's window, before the theme measures it.
vi.hoisted(() => {
  // vi.hoisted runs this ahead of the imports, so a module that reads the window's size while it
  // loads finds 375 by 800.
  const size = {clientWidth: {value: 375}, clientHeight: {value: 800}}
  Object.defineProperties(document.documentElement, size)
})
vi.mock('expo-clipboard', () => ({setStringAsync: vi.fn(async () => true)}))
afterEach(cleanup)

/**
 * Has neither restMoney nor auditTime: the lines below that name them rely on this to show what
 * happens without a value.
 */
const data = {
  billNo: 'YF27010012',
  billTime: '2027-01-03 16:20:11',
  billMoney: 300,
  paidMoney: 0,
  money: 1234.5,
  totalNum: 12000,
  qzCaption: {staffId: '周敏'},
}
/**
 * Draws a card with this single line and takes it away again, so that its text is all that is
 * read.
 */
const textOf = (row: BillRowConfig) => {
  const {container, unmount} = render(<BillListItemView data={data} rowConfigs={[row]} />)
  const text = container.textContent
  unmount()
  return text
}
/**
 * Titles and keys belong together by their place. 未付 drops out for want of a value, while a paid
 * sum of 0 is a value and is shown. `hidden` takes 已付 away only where the entries stand
 * separately; in the joined line it still appears.
 */
const money = {
  title: [{title: '总额'}, {title: '已付', hidden: true}, {title: '未付', valuePrefix: '¥'}],
  key: ['billMoney', 'paidMoney', 'restMoney'],
}

// Each case is the text expected and the line that gives it. A key with a dot reads a nested
// value. A line without a value gives nothing at all, not even its title.
test.each<[string, BillRowConfig]>([
  ['总额/已付：300 / 0', {type: 'normal', ...money}],
  ['总额：300', {type: 'normal', seperate: true, ...money}],
  ['操作人：周敏', {type: 'boldValue', title: '操作人', key: 'qzCaption.staffId'}],
  ['01-03 16:20', {type: 'bottom', key: 'billTime', dateFormat: 'MM-DD HH:mm'}],
  ['', {type: 'normal', title: '审核时间', key: 'auditTime', dateFormat: 'MM-DD HH:mm'}],
  ['', {type: 'normal', title: '供应商', key: 'billNo', hidden: true}],
  ['总数：12,000', {type: 'boldValue', title: '总数', key: 'totalNum'}],
  ['', {type: 'custome', title: '款式'}],
  ['未付：¥1,234.50', {type: 'normal', title: '未付', key: 'money', valuePrefix: '¥'}],
])('a line reads "%s"', (text, row) => expect(textOf(row)).toBe(text))

test('a bold line stays black, one of its entries may be red', () => {
  const valueStyle = {color: 'red'}
  const title = [{title: '总额', type: 'boldValue', valueStyle}]
  render(
    <BillListItemView
      data={data}
      rowConfigs={[
        {type: 'boldValue', title: '总额', key: 'billMoney', valueStyle},
        {type: 'normal', title, key: ['billMoney']},
      ]}
    />,
  )
  // The first number of a computed colour is its share of red: 34 in the card's black, 255 in pure
  // red. Both entries read 300, and they come in the order of the lines.
  const redness = screen.getAllByText('300').map(text => getComputedStyle(text).color.match(/\d+/)?.[0])
  expect(redness).toEqual(['34', '255'])
})

test('the foot stands last wherever it is named, with a menu that answers the key', async () => {
  const handler = vi.fn()
  const opened = vi.fn()
  const {container} = render(
    <SafeAreaProvider
      initialMetrics={{frame: {x: 0, y: 0, width: 375, height: 667}, insets: {top: 0, right: 0, bottom: 0, left: 0}}}
    >
      <OverlayHost>
        <BillListItemView
          data={data}
          billStateInfo={{text: '已作废'}}
          onItemClick={opened}
          opers={{title: 'K8806', about: 'YF27010012', items: [{title: '入库', key: 'in'}], handler}}
          rowConfigs={[
            {type: 'bottom', title: '操作人', key: 'qzCaption.staffId'},
            {type: 'billno', title: '批次', key: 'billNo', valuePrefix: 'No.'},
          ]}
        />
      </OverlayHost>
    </SafeAreaProvider>,
  )
  // The foot is the first of the lines given, yet its text follows that of the bill number. The
  // bill's state comes at the very end.
  expect(container.textContent).toBe('批次：No.YF27010012操作人：周敏已作废')

  fireEvent.click(screen.getByRole('button', {name: '更多'}))
  // The menu covers the card: it says whose it is.
  within(await screen.findByRole('dialog', {name: 'K8806'})).getByText('YF27010012')
  fireEvent.click(await screen.findByRole('menuitem', {name: '入库'}))
  // The handler gets the entry's key, not its title, and may be called only some time after the
  // click.
  await waitFor(() => expect(handler).toHaveBeenCalledWith('in'))

  fireEvent.click(screen.getByRole('button', {name: '复制YF27010012'}))
  expect(setStringAsync).toHaveBeenCalledWith('YF27010012')
  expect(await screen.findByText('复制成功')).toBeTruthy()
  // The buttons for the menu and for copying lie inside the card. Clicks on them must not reach
  // the card's own handler.
  expect(opened).not.toHaveBeenCalled()
})

test('a record that is changed in its place is drawn anew', () => {
  // The card keeps the same object as its `data`, so no prop tells React of the change. It is
  // drawn anew only because it observes the fields it reads.
  const bill = observable({billMoney: 300})
  render(<BillListItemView data={bill} rowConfigs={[{type: 'normal', key: 'billMoney'}]} />)
  act(() => {
    bill.billMoney = 280
  })
  screen.getByText('280')
})

test('without a foot or without entries there is no menu', () => {
  const opers = {items: [{title: '入库', key: 'in'}], handler: () => {}}
  // This card has entries but no foot, the next a foot but no entries. Both stay on the page, so
  // the one query covers them both.
  render(<BillListItemView data={data} opers={opers} rowConfigs={[{type: 'normal', key: 'billNo'}]} />)
  render(<BillListItemView data={data} opers={{...opers, items: []}} rowConfigs={[{type: 'bottom', key: 'billNo'}]} />)
  expect(screen.queryByRole('button', {name: '更多'})).toBeNull()
})

test('a menu below its button is as high as what it holds', () => {
  // The height doesn't simply follow the number of entries: three get 132, but a single one still
  // gets 100 and twenty stop at 400.
  expect([1, 3, 20].map(items => panelSize(items).height)).toEqual([100, 132, 400])
})

test('a bill number with and without its title', () => {
  const {container, rerender} = render(<BillNoView billNo="SC1" />)
  expect(container.textContent).toBe('批次：SC1')
  // Without title and copy button only the bare number is left, and no button at all.
  rerender(<BillNoView billNo="SC1" hideTitle hideCopy />)
  expect(container.textContent).toBe('SC1')
  expect(screen.queryByRole('button')).toBeNull()
})

test('a thumbnail without a picture does not open the card behind it', () => {
  const opened = vi.fn()
  render(
    <BillListItemView
      data={data}
      onItemClick={opened}
      rowConfigs={[{type: 'custome', children: <ProductLine product={{code: 'K8806', name: '圆领短袖上衣'}} />}]}
    />,
  )
  // The thumbnail has no text to be found by, so it is reached as the element just before the one
  // that holds the code. A change in ProductLine's layout must be followed here.
  fireEvent.click(screen.getByText('K8806').parentElement?.previousElementSibling as Element)
  expect(opened).not.toHaveBeenCalled()
  // The same card does open from its text, which shows that the silence before was the thumbnail's
  // doing.
  fireEvent.click(screen.getByText('K8806'))
  expect(opened).toHaveBeenCalledOnce()
})
