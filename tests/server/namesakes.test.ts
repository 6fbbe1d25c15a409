/*
 * Checks that workers who share a name are shown with enough of their phone number to be told
 * apart. The first test gives a worker jobs and bills, collects her name from many reading
 * operations, adds a namesake and compares; the second looks at the labels alone.
 */
import {expect, test} from 'vitest'
import {onlyReads} from '@/core/api/operations'
import {operations} from '../../server/ops'
import {seed} from '../../server/seed'
import {sql} from '../../server/store/db'
import {today} from '../../server/time'
import {testFactory} from './factory'

test('two workers of one name are told apart in whatever the app reads', () => {
  const {ask, books, db, answer, sessionId} = testFactory(':memory:', seed)
  const [worker] = books.where('staff', {name: '李桂兰'})
  // Quantities are stored in ten-thousandths, so this asks for at least one whole defective piece
  // that lies in a warehouse.
  const defective = db.get(sql`select matId matProductId, spec1 spec1Id, spec2 spec2Id, holder invId from stock
    where matType = 3 and quality = 2 and num >= 10000 and holder in (select id from inventory)`)
  const {invId, ...line} = defective ?? {}
  const mainBean = {repairerId: worker?.id, invId}
  const sent = ask('defectiveRepairBill-saveFull', {jsonParam: {mainBean, details: [{...line, num: 1}]}})

  const [sewing] = books.where('process', {name: '车缝'})
  const [first, second] = books.where('bundle', {produceFlag: 0, currentProcessId: sewing?.id})
  for (const bundle of [first, second])
    ask('produce-plan-takenAwayPackage', {
      jsonParam: {packageIds: [bundle?.id], workerId: worker?.id, processId: sewing?.id},
    })
  ask('produce-plan-returnPackage', {jsonParam: [{packageId: first?.id, qualityNum: Number(first?.num) / 10_000}]})

  // What is about her, or tells of her, by the id that asks for it.
  const [job] = books.where('processOutBill', {processVuzavadId: worker?.id})
  const bills = [job, ...books.where('processReceiveBill', {processVuzavadId: worker?.id}), sent]
  const ids = [job?.producePlanId, second?.id, ...bills.map(bill => bill?.id)]
  const [year, month] = today().split('-').map(Number)
  const always = {pageSize: 0, wrapper: true, year, month, searchToken: ''}
  const read = () =>
    Object.keys(operations)
      .filter(key => onlyReads(key) && !/-staff-(list|getStaff)$/.test(key))
      .flatMap(apiKey =>
        [undefined, ...ids].flatMap(id => {
          // One id is sent under several field names, since operations differ in which of them
          // they read. Those that can't use it just yield no names.
          const about = id && {id, producePlanId: id, packageId: id, processId: job?.processId, shortLink: `FP${id}`}
          const {data} = answer({apiKey, sessionId, ...always, ...about})
          const names = JSON.stringify(data ?? '').match(/李桂兰( \d{4})?/g) ?? []
          return names.map(name => `${apiKey}: ${name}`)
        }),
      )
  const before = new Set(read())
  // Guards the comparison below: if hardly anything mentioned her, it would pass without showing
  // much.
  expect(before.size).toBeGreaterThan(20)
  const other = books.save('staff', {mainBean: {name: '李桂兰', phone: '13500002468', staffType: 2}}).id
  const name = `李桂兰 ${worker?.phone?.slice(-4)}`
  const told = new Set(read())
  expect([...told].filter(text => !/ \d{4}$/.test(text))).toEqual([])
  // Each place that named her before must name her now, with the last four digits of her phone.
  for (const text of before) expect(told).toContain(text.replace('李桂兰', name))

  // Once the other is called something else, she has her name alone again.
  books.save('staff', {mainBean: {...books.find('staff', other), name: '李桂芳'}})
  expect(new Set(read())).toEqual(before)
})

test('two workers whose phones end alike, too, are told apart by more of their digits', () => {
  const {books} = testFactory()
  const phones = ['13812342468', '13956342468', '13700001357', '18712342468']
  for (const phone of phones) books.save('staff', {mainBean: {name: '王芳', phone, staffType: 2}})
  const labels = () => books.where('staff', {name: '王芳'}).map(({label}) => label)
  // Four digits are enough for the third. The second shares them with others but differs within
  // eight, and the first and last are alike even there, so both show the whole number.
  expect(labels()).toEqual(['王芳 13812342468', '王芳 56342468', '王芳 1357', '王芳 18712342468'])
})
