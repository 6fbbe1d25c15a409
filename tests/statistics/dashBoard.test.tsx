// @vitest-environment happy-dom
import {expect, test, vi} from 'vitest'
import {cells} from '../server/life'
import {openWeek, walk} from '../shell/week'

test('who has a process is read to the last, however many they are', async () => {
  // A list asks for its next page where it has room.
  vi.spyOn(HTMLElement.prototype, 'offsetHeight', 'get').mockReturnValue(400)
  const week = await openWeek()
  const {books, id, sent} = week
  // With F, G and O 45.
  for (let place = 0; place < 42; place++) {
    // Each bill needs a factory of its own; 42 bills for one factory would add up to a single row
    // of the list.
    const processVuzavadId = books.save('processingFactory', {mainBean: {name: `厂${place}`, typeId: 1}}).id
    const mainBean = {producePlanId: id('P'), processId: id('sewing'), processVuzavadId, price: 1}
    books.save('processOutBill', {mainBean, details: cells(week, {RM: 1})})
  }
  await walk(week, 'DashBoardScreen', undefined, 'sewing')
  // `sent` is read anew at each poll, and other requests are left out by the end of their key.
  const pages = () =>
    sent
      .filter(({apiKey}) => apiKey.endsWith('processOutReceiveDetailDiffByProduct'))
      .map(({pageSize, processId}) => [pageSize, processId])
  // The size doubles instead of the page advancing: 20 and 40 are too few for 45 rows, and 80
  // holds them all. The process id must go along each time.
  await expect.poll(pages, {timeout: 5000}).toEqual([20, 40, 80].map(size => [size, id('sewing')]))
})
