// @vitest-environment happy-dom
import {cleanup, fireEvent, render, screen, within} from '@testing-library/react'
import {afterEach, expect, test, vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {type PickedStyle, SkuQuantitySheet, SkuQuantitySheetStore} from '@/component/quantities/sku-quantity-sheet'
import {ChooseMatType} from '@/core/enums'
import {container} from '@/core/inject'
import {answerRequests} from './answers'

afterEach(() => {
  cleanup()
  // One test pins Date.now to a fixed moment. Without restoring it, the clock would stand still
  // for the tests that follow.
  vi.restoreAllMocks()
})

const productInfo: PickedStyle = {
  id: 9,
  code: 'K8806',
  name: '圆领短袖上衣',
  spec1Ids: '5,6',
  spec2Ids: '11,12,13',
  costPrice: 38.55,
  qzCaption: {spec1Ids: '红色,蓝色', spec2Ids: 'S,M,L', matNumUnitId: '件'},
}

/**
 * Both rows are of the same colour and size, so they have to be added up on one line, 红色 M at
 * place 1. 0.1 + 0.2 must give exactly 0.3, where plain floating point gives 0.30000000000000004;
 * 2 + 3 gives 5 defective ones and 7 + 1 gives 8 to come in.
 */
const stock = [
  {spec1Id: 5, spec2Id: 12, invNum: 0.1, defectNum: 2, purchaseNum: 7},
  {spec1Id: 5, spec2Id: 12, invNum: 0.2, defectNum: 3, purchaseNum: 1},
]

/**
 * The answers have to be set up before fetchInv asks for them. A second call replaces them and
 * opens the sheet anew, so one test can compare two kinds of choice.
 */
async function openStore(chooseMatType?: ChooseMatType) {
  answerRequests(() => ({rows: stock}))
  const store = container.resolve(SkuQuantitySheetStore)
  store.open({productInfo, invId: 3, chooseMatType})
  await store.fetchInv()
  return store
}

test('one line for each colour and size, with the stock of all its batches', async () => {
  const store = await openStore()
  expect(store.addtionValue.map(({color, size}) => color + size)).toEqual([
    '红色S',
    '红色M',
    '红色L',
    '蓝色S',
    '蓝色M',
    '蓝色L',
  ])
  expect(store.addtionValue[1]).toMatchObject({invnum: '0.3', purchaseNum: '8', num: '', total: 0})
  expect(store.header.map(({title}) => title)).toEqual(['颜色', '尺码', '待入库', '库存', '数量'])

  const repair = await openStore(ChooseMatType.repair)
  expect(repair.addtionValue[1]?.invnum).toBe('5')
  expect(repair.header.map(({title}) => title)).toEqual(['颜色', '尺码', '次品数', '数量'])
})

test('what lies there in a colour that the style has lost can be chosen too', async () => {
  // Colour 7 is not among the spec1Ids 5 and 6 of the style, so its name can only come from the
  // caption of the stock row itself.
  const lost = {spec1Id: 7, spec2Id: 11, qzCaption: {spec1Id: '绿色', spec2Id: 'S'}}
  // Of the two rows in the lost colour only the one with stock gets a line: 2 colours × 3 sizes +
  // 1 = 7. The one with invNum 0 is left out, and the added line comes last, at place 6.
  answerRequests(() => ({rows: [...stock, {...lost, invNum: 3, defectNum: 0}, {...lost, spec2Id: 12, invNum: 0}]}))
  const store = container.resolve(SkuQuantitySheetStore)
  store.open({productInfo, invId: 3})
  await store.fetchInv()
  expect(store.addtionValue).toHaveLength(7)
  store.updateNum(6, '2')
  expect(store.selectedSkus).toMatchObject([
    {spec1Id: '7', spec2Id: '11', color: '绿色', size: 'S', invnum: '3', num: '2'},
  ])
})

test('lines with a quantity are chosen, with exact totals', async () => {
  const store = await openStore()
  store.updateNum(0, '2.5')
  // 2.5 × 38.55 is 96.375, which is rounded up to cents. A fraction is kept while it is being
  // entered; only check() refuses it, and it names the line.
  expect(store.addtionValue[0]).toMatchObject({num: '2.5', total: '96.38'})
  expect(() => store.quantities.check()).toThrow('红色 S：请输入整数')
  store.updateNum(0, '3')
  store.updateNum(1, '0')
  store.updateNum(0, '3x')
  store.updateNum(0, '-1')
  expect(store.selectedSkus).toHaveLength(1)
  expect(store.selectedSkus[0]).toMatchObject({styleId: 9, unit: '件', color: '红色', num: '3', total: '115.65'})
  // A text that is no number changes nothing: had it cleared the lines, none would be chosen, and
  // had it been written to them, all 6 would be.
  store.updateAllNums('abc')
  expect(store.selectedSkus).toHaveLength(1)
  store.updateAllNums('2.5')
  expect(() => store.quantities.check()).toThrow('红色 S：请输入整数')
  store.updateAllNums('4')
  expect(store.selectedSkus).toHaveLength(6)
  // Unlike abc, an empty text is taken, and it clears the quantity of every line.
  store.updateAllNums('')
  expect(store.selectedSkus).toEqual([])
})

test('the sheet stays open until a quantity is entered', async () => {
  const sent = answerRequests(() => ({rows: stock}))
  const choose = vi.fn()
  render(<SkuQuantitySheet invId={3} productInfo={productInfo} completionHandler={choose} />, {wrapper: AppFrame})
  await screen.findByText('0.3')
  expect(sent[0]).toMatchObject({matId: 9, invId: 3, wrapper: true, pageSize: 0})
  fireEvent.click(screen.getByRole('button', {name: '确认'}))
  await screen.findByText('请输入需要调拨的明细数量!')
  expect(choose).not.toHaveBeenCalled()
  // The message has to be dismissed first; the sheet below it is still there and can be filled in.
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  fireEvent.change(screen.getAllByLabelText('数量')[1] as HTMLElement, {target: {value: '6'}})
  // A second press counts after a second.
  const later = Date.now() + 1000
  vi.spyOn(Date, 'now').mockReturnValue(later)
  fireEvent.click(screen.getByRole('button', {name: '确认'}))
  // The expected list has a single entry, so the five lines without a quantity must not be handed
  // over.
  expect(choose).toHaveBeenCalledWith([expect.objectContaining({color: '红色', size: 'M', num: '6'})])
})

test('what was typed is lost only after a question, and what is no quantity is never another one', async () => {
  answerRequests(() => ({rows: stock}))
  const choose = vi.fn()
  render(<p>调拨</p>, {wrapper: AppFrame})
  // The sheet is opened as a layer over a plain page, because closing it is what this test is
  // about.
  openLayer(() => <SkuQuantitySheet productInfo={productInfo} completionHandler={choose} />)
  await screen.findByText('0.3')
  // The comma does not stand before three digits, so it cannot be a thousands separator. The text
  // must not be read as 12 or 125, and although it is no valid quantity it still counts as unsaved
  // input.
  fireEvent.change(screen.getAllByLabelText('数量')[0] as HTMLElement, {target: {value: '12,5'}})
  fireEvent.click(screen.getByRole('button', {name: '关闭'}))
  const question = await screen.findByRole('alertdialog')
  expect(question.textContent).toContain('有数据没有保存')
  // Cancelling the question keeps the sheet open with its text, which the check after 确认 then
  // refuses.
  fireEvent.click(within(question).getByRole('button', {name: '取消'}))
  await vi.waitFor(() => expect(screen.queryByRole('alertdialog')).toBeNull())
  fireEvent.click(screen.getByRole('button', {name: '确认'}))
  await screen.findByText('红色 S：请输入正确的数字')
  expect(choose).not.toHaveBeenCalled()
})
