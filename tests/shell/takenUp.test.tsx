// @vitest-environment happy-dom
import {fireEvent, screen, waitFor} from '@testing-library/react'
import {expect, test, vi} from 'vitest'
import {cells} from '../server/life'
import {openWeek, walk} from './week'

/**
 * Only the event is fired, and document.visibilityState stays as the environment has it.
 */
const takeUp = () => fireEvent(document, new Event('visibilitychange'))
/**
 * getAllByRole throws while nothing is expanded, which keeps a waitFor around this going.
 */
const isOpen = () => screen.getAllByRole('button', {expanded: true}).map(({textContent}) => textContent)

test('of 300 bundles that were scrolled through all are asked for at once when the phone is taken up', async () => {
  // A list asks for more rows where it has room.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(400)
  const week = await openWeek()
  const {ask, id, sent} = week
  // packageCount makes the 300 bundles out of what the cells hold, without 300 separate entries.
  const preDetails = cells(week, {RM: 1}).map(cell => ({...cell, packageCount: 300}))
  ask('produce-cropping-record-saveFull', {jsonParam: {mainBean: {relBillId: id('P')}, preDetails}})
  const asked = () => sent.filter(({apiKey}) => apiKey.endsWith('findPackage')).map(({pageSize}) => pageSize)
  // Empty steps are filtered out by walk, so the screen is merely opened.
  await walk(week, 'CutSheetPackScreen', undefined, '')
  // The page size doubles from 20, and 320 is the first that has room for all 300.
  await waitFor(() => expect(asked()).toEqual([20, 40, 80, 160, 320]))
  await screen.findByText('没有更多了')
  // Emptied in place because `asked` reads this same array; otherwise the five sizes from
  // scrolling would still stand before the new one.
  sent.length = 0
  takeUp()
  await waitFor(() => expect(asked()).toEqual([320]))
})

test('what was opened of an awaited bill stays open when the phone is taken up, beside what has come meanwhile', async () => {
  const week = await openWeek()
  const {ask, books, id} = week
  await walk(week, 'WattingForPurInScreen', undefined, 'U')
  fireEvent.click(await screen.findByRole('button', {expanded: false}))
  await waitFor(() => expect(isOpen()).toHaveLength(1))
  const [opened] = isOpen()
  const [awaited] = books.where('outsourceProduceBill', {})
  const mainBean = {relBillId: awaited?.id, relBillVer: awaited?.ver, srcType: '2', invId: id('GW')}
  const details = cells(week, {RM: 1}).map(cell => ({...cell, productId: id('U')}))
  // Booked past the screen, so the open list has to fetch again to show it.
  ask('mat-product-pur-bill-saveFull', {jsonParam: {mainBean, details}})
  takeUp()
  // The one closed button is the record that has just come. Without this wait the next line would
  // also pass on the old list.
  await waitFor(() => expect(screen.getAllByRole('button', {expanded: false})).toHaveLength(1))
  expect(isOpen()).toEqual([opened])
})

test('a warehouse that was folded away stays so, beside the stock of now', async () => {
  const week = await openWeek()
  const {id, books} = week
  await walk(week, 'FabricCurInvScreen', id => ({id: id('K')}), '收起 MW')
  await screen.findByText('展开')
  const details = [{matId: id('K'), spec1Id: id('r'), num: '500'}]
  // 549 below already includes these 500.
  books.save('invInOut', {mainBean: {matType: 1, inOutType: 1, invId: id('MW')}, details} as never)
  takeUp()
  // At the top, and beside the warehouse.
  await waitFor(() => expect(screen.getAllByText('549')).toHaveLength(2))
  // getByText throws when the text is absent, so this line is itself the check that the warehouse
  // is still folded.
  screen.getByText('展开')
})
