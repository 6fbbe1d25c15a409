/*
 * Follows cut bundles through the server's requests, from the cutting record over hand-out and
 * hand-in to wages and prices, and checks what may happen to a bundle at each point. `begin` makes
 * a plan and returns helpers bound to its factory: `cut` makes bundles, `handOut` gives them to a
 * worker, and `takeBack` hands them in and so writes the wage lines that `setPrices` prices and
 * `wages` adds up. A bundle has to go through the first three in that order. Other tests mix in
 * bills for work done outside, print a ticket, or compare random histories with a model kept in
 * the test.
 */
import fc from 'fast-check'
import {toGb18030} from 'print-module/engine/bytes'
import sharp from 'sharp'
import {expect, test, vi} from 'vitest'
import {priceOf} from '../../server/ledger/wages'
import {pictureOf} from '../../server/played/printers/sheet'
import type {Row} from '../../server/store/db'
import {sql} from '../../server/store/db'
import {carryPricesOver} from '../../server/store/olderFactories'
import {today} from '../../server/time'
import {codesIn} from './barcodes'
import {worldOf} from './bills'
import {checkSums, type TestFactory, testFactory} from './factory'

/** A plan of 20 pieces in each of four cells with two processes, and two workers. */
function begin(factory: TestFactory) {
  const {ask, books} = factory
  const world = worldOf(factory)
  const [styleId] = world.styles
  const planId: number = ask('produce-plan-saveFull', {
    jsonParam: {
      producePlan: {productId: styleId, plannedDeliveryDate: today()},
      products: world.cells.map(cell => ({...cell, num: 20})),
    },
  }).id
  const [first = 0, second = 0] = world.processes
  // Both workers can do each process of the world, since `processIds` is the joined list of them
  // all. A process that a test adds later is in neither list, so nobody made here can do it.
  const workers = ['王大勇', '赵春燕'].map(
    name => books.save('staff', {mainBean: {name, staffType: 2, processIds: world.processes.join()}}).id,
  )
  // `num` counts the pieces of one bundle, not of the whole cut: `cut(0, 10, 3)` makes three
  // bundles of 10, which is 30 pieces of the first cell. Both numbers are `unknown` so that tests
  // can send text or an empty count.
  const cut = (cell: number, num: unknown, packageCount: unknown = '1'): number =>
    ask('produce-cropping-record-saveFull', {
      jsonParam: {mainBean: {relBillId: planId}, preDetails: [{...world.cells[cell], num, packageCount}]},
    }).id
  const bundlesOf = (id: number): Row[] => ask('produce-cropping-record-getFull', {id, wrapper: true}).details
  const handOut = (packageIds: number[], processId = first, workerId = workers[0]) =>
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds, workerId, processId}})
  const takeBack = (packageId: number, qualityNum: number, defectNum?: number) =>
    ask('produce-plan-returnPackage', {jsonParam: [{packageId, qualityNum, defectNum}]})
  // The position in `prices` names the process, and a zero leaves its process out of the request:
  // `setPrices([0, 2])` sends a price for the second process alone. A second pricing without a
  // date is refused, as the wage test checks.
  const setPrices = (prices: number[], salaryRerunStartDate?: string) =>
    ask('fin-mat-process-price-set', {
      jsonParam: {
        matProductId: styleId,
        salaryRerunStartDate,
        details: prices.flatMap((price, i) => (price ? [{processId: world.processes[i], price: String(price)}] : [])),
      },
    })
  const [year, month] = today().split('-').map(Number)
  // `more` comes last in the request, so a test can ask for another month or for a single worker.
  const wages = (report = 'staffSalary', more: Row = {}): Row =>
    ask(`fin-staffSalary-${report}`, {year, month, wrapper: true, ...more})
  return {...world, planId, styleId, first, second, workers, cut, bundlesOf, handOut, takeBack, setPrices, wages}
}

/** What each handed-in bundle came to. */
const earned = (db: TestFactory['db']) =>
  db.all(sql`select num * price / 100000000.0 total from wageLine order by id`).map(line => line.total)

// Bundle a goes through both processes while b stays with the first worker, so the filters at the
// end have one finished and one open bundle to tell apart.
test('a bundle is with one worker at one process at a time', () => {
  const factory = testFactory()
  const {ask} = factory
  const {planId, first, second, workers, cut, bundlesOf, handOut, takeBack} = begin(factory)
  const record = cut(0, 5, 2)
  const [a, b] = bundlesOf(record)
  expect([a, b]).toMatchObject([
    {packageNo: '1-1', num: 5, produceFlag: 0, currentProcessId: first, qzCaption: {spec1Id: '黑色', spec2Id: 'S'}},
    {packageNo: '1-2'},
  ])
  const scan = (shortLink: string) =>
    factory.answer({
      apiKey: 'qz-fact-erp-produce-cropping-record-detail-parseShortLink',
      sessionId: factory.sessionId,
      shortLink,
    }).data
  expect(scan(`FP${a?.id}`)).toMatchObject({id: a?.id, qzCaption: {productId: 'A1', currentProcessId: '裁剪'}})
  // An unknown number, a code without the prefix that is no bundle, and the cutting record's own
  // id behind the prefix give null instead of an error.
  expect([scan('FP1'), scan('6901234567892'), scan(`FP${record}`)]).toEqual([null, null, null])
  // Typed by hand, where no camera can read it any more.
  for (const typed of [`${a?.id}`, ` fp ${a?.id} `, `ＦＰ${a?.id}`]) expect(scan(typed)?.id, typed).toBe(a?.id)

  expect(() => handOut([a?.id], second)).toThrow('包1-1现在的工序是裁剪')
  handOut([a?.id, b?.id])
  // The same tickets on another phone: nothing of it is done.
  expect(() => handOut([a?.id, b?.id], first, workers[1])).toThrow(
    '包1-1已由王大勇领走，请先交包，或者转包\n包1-2已由王大勇领走，请先交包，或者转包',
  )
  // Good and defective pieces together must come to the 5 that are in the bundle: 4 alone is too
  // few, and 6 with -1 adds up to 5 but is refused all the same.
  expect(() => takeBack(a?.id, 4)).toThrow('包1-1有5件')
  expect(() => takeBack(a?.id, 6, -1)).toThrow('包1-1有5件')
  ask('produce-plan-changeWorker', {packageId: a?.id, workerId: workers[1]})
  takeBack(a?.id, 4, 1)
  expect(() => takeBack(a?.id, 4, 1)).toThrow('包1-1已经交包')
  // Once a bundle of the record has been handed out the record can't be made void, and a bundle
  // that is with a worker keeps its number.
  expect(() => ask('produce-cropping-record-deleteRecord', {id: record})).toThrow('已经分给工人，不能作废')
  expect(() => ask('produce-cropping-record-changeDetailNum', {id: b?.id, num: '4'})).toThrow('不能再改')

  // Ending the plan doesn't stop a bundle that was already cut: its next process is handed out and
  // handed in as before.
  ask('produce-plan-finish', {id: planId})
  handOut([a?.id], second, workers[1])
  // One of the 5 pieces was found defective at the first process, so 4 good ones are left for the
  // second.
  expect(() => takeBack(a?.id, 5)).toThrow('其中次品1件')
  takeBack(a?.id, 4)
  expect(() => handOut([a?.id], second)).toThrow('已完成全部工序')
  const {packageLogs, simpleProductInfo, packageInfo} = ask('produce-cropping-record-log', {
    packageId: a?.id,
    wrapper: true,
  })
  // The log runs from the newest step to the oldest, and passing a bundle on is a step of its own
  // beside taking it and handing it in.
  expect(packageLogs.map(({opName, staffName, processName}: Row) => `${staffName} ${processName}${opName}`)).toEqual([
    '赵春燕 车缝交包',
    '赵春燕 车缝领包',
    '赵春燕 裁剪交包',
    '赵春燕 裁剪转包',
    '王大勇 裁剪领包',
  ])
  expect([simpleProductInfo, packageInfo]).toMatchObject([{matProductCode: 'A1'}, {packageNo: '1-1', produceFlag: 2}])
  const list = (fields: Row) => ask('produce-plan-findPackage', {flag: 1, orderBy: '', ...fields}).total
  // Both bundles are listed, only b is still being worked on, only a has been with the second
  // worker, and only b is still at the first process.
  expect([list({}), list({produceFlags: '1'}), list({searchToken: '赵春'}), list({currentProcessId: first})]).toEqual([
    2, 1, 1, 1,
  ])
  // He has passed it on, and is paid for what he had done.
  expect([
    list({searchToken: '王大'}),
    list({searchToken: '王大', produceFlags: '1'}),
    list({searchToken: '李'}),
  ]).toEqual([2, 1, 0])
  // Others have had it since: asked is when he has done it himself.
  const days = (name: string, field: string) =>
    [today(), today(1)].map(day => list({searchToken: name, [`${field}Gte`]: day, [`${field}Lte`]: `${day} 23:59:59`}))
  // He took both bundles today and handed in neither, since a was passed on before it was done and
  // b is still with him; the range of tomorrow finds nothing. The second worker handed in bundle a
  // alone.
  expect(days('王大', 'takenTime')).toEqual([2, 0])
  expect(days('王大', 'handInTime')).toEqual([0, 0])
  expect(days('赵春', 'handInTime')).toEqual([1, 0])
})

// The flow names cutting, sewing and cutting again, yet handing the bundle in once for each of the
// two processes finishes it. The repeated name asks for no third round.
test('a bundle ends after its last process, also where the style names one twice', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {styleId, cells, workers, processes} = begin(factory)
  const {ver} = books.find('style', styleId)
  const [cutting, sewing] = processes
  const lines = [cutting, sewing, cutting].map(processId => ({processId}))
  books.save('style', {mainBean: {id: styleId, ver}, processes: lines}, {keepsAll: true})
  const plan = {productId: styleId, plannedDeliveryDate: today()}
  const products = [{...cells[0], num: 5}]
  const relBillId = ask('produce-plan-saveFull', {jsonParam: {producePlan: plan, products}}).id
  const jsonParam = {mainBean: {relBillId}, preDetails: [{...cells[0], num: 5, packageCount: 1}]}
  const {id: recordId} = ask('produce-cropping-record-saveFull', {jsonParam})
  const packageId = books.where('bundle', {recordId})[0]?.id
  for (const processId of [cutting, sewing]) {
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds: [packageId], workerId: workers[0], processId}})
    ask('produce-plan-returnPackage', {jsonParam: [{packageId, qualityNum: 5}]})
  }
  // 2 is the state of a finished bundle; 0 waits for a worker and 1 is being worked on.
  expect(books.find('bundle', packageId ?? 0).produceFlag).toBe(2)
})

test('work inside goes on, and is paid, after a process that was done outside', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {styleId, cells, processes, processors, setPrices, wages} = begin(factory)
  const [cutting = 0, sewing = 0] = processes
  const [printing, ironing] = ['印花', '整烫'].map(name => books.save('process', {mainBean: {name}}).id as number)
  // Printing is in no worker's list, not even in that of the one added below, so it can only
  // happen outside, while the other three can be done here.
  const flow = [cutting, printing, sewing, ironing]
  const {ver} = books.find('style', styleId)
  const lines = flow.map(processId => ({processId}))
  books.save('style', {mainBean: {id: styleId, ver}, processes: lines}, {keepsAll: true})
  const workerId = books.save('staff', {
    mainBean: {name: '孙丽娟', staffType: 2, processIds: [cutting, sewing, ironing].join()},
  }).id
  const products = cells.slice(0, 2).map(cell => ({...cell, num: 20}))
  const producePlan = {productId: styleId, plannedDeliveryDate: today()}
  const producePlanId = ask('produce-plan-saveFull', {jsonParam: {producePlan, products}}).id
  const preDetails = [2, 1].map((packageCount, i) => ({...cells[i], num: 10, packageCount}))
  const {id: recordId} = ask('produce-cropping-record-saveFull', {
    jsonParam: {mainBean: {relBillId: producePlanId}, preDetails},
  })
  // The bundles come in the order of the details, two of the first cell and then one of the
  // second. The gap skips the second bundle, so a and b lie in different cells, and bills for one
  // cell can be checked to leave the other alone.
  const [a = 0, , b = 0] = books.where('bundle', {recordId}).map(({id}) => id)
  setPrices([0.5, 2])

  // Gives the process at which the bundle stands, followed by the processes that are offered for
  // it.
  const open = (id: number) => {
    const {processes, qzCaption} = ask('produce-cropping-record-detail-parseShortLink', {shortLink: `FP${id}`})
    return [qzCaption.currentProcessId, ...processes.map(({name}: Row) => name)]
  }
  const handOut = (id: number, processId = 0) =>
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds: [id], workerId, processId}})
  const work = (id: number, processId: number) => {
    handOut(id, processId)
    ask('produce-plan-returnPackage', {jsonParam: [{packageId: id, qualityNum: 10}]})
  }
  const outside = (bill: 'out' | 'receive', processId: number | undefined, cell: Row | undefined, num = 10) =>
    ask(`process-${bill}-bill-saveFull`, {
      jsonParam: {
        mainBean: {producePlanId, processId, processVuzavadId: processors[0], price: 1},
        details: [{...cell, num, qualityFlag: 1}],
      },
    })
  work(a, cutting)
  work(b, cutting)
  // Nothing is outside yet.
  expect(open(a)).toEqual(['印花', '印花'])
  expect(() => handOut(a, sewing)).toThrow('包1-1现在的工序是印花')
  outside('out', printing, cells[0])
  // Nobody prints here: a bundle that is here has been there. Another colour or size has not.
  expect([open(a), open(b)]).toEqual([
    ['车缝', '车缝'],
    ['印花', '印花'],
  ])
  // Some is sewn outside, some here: once some has come back, either may be next.
  outside('out', sewing, cells[0])
  expect(open(a)).toEqual(['车缝', '车缝'])
  // Only 9 of the 10 come back, and that is enough to open the next process. Since 20 were cut in
  // this cell, the bundle may be one that was sewn outside or one that still has to be sewn here.
  outside('receive', sewing, cells[0], 9)
  expect(open(a)).toEqual(['车缝', '车缝', '整烫'])
  work(a, sewing)
  // Three hand-ins of 10 so far: two of cutting at 0.5 and one of sewing at 2, so 10 + 20 = 30.
  expect(wages().sum).toEqual({totalNum: 30, salary: 30})
  expect(open(a)).toEqual(['整烫', '整烫'])
  outside('out', printing, cells[1])
  outside('out', sewing, cells[1])
  outside('receive', sewing, cells[1])
  // As many came back as were cut: this bundle was among them, and its sewing is paid.
  expect(open(b)).toEqual(['整烫', '整烫'])
  expect(() => handOut(b, sewing)).toThrow('现在的工序是整烫')
  work(b, ironing ?? 0)
  // The ironing adds 10 pieces to the 30. The sewing of b adds none, as it was done outside.
  expect(wages().sum.totalNum).toBe(40)
  expect(books.find('bundle', b).produceFlag).toBe(2)
})

// Of 30 cut pieces 10 go outside for sewing, which leaves 20, or two bundles, to be sewn and paid
// here.
test('of what was done partly outside no more is paid here than was cut', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {styleId, planId, first, second, workers, cells, processors, cut, bundlesOf, takeBack, wages} = begin(factory)
  const {ver} = books.find('style', styleId)
  const ironing: number = books.save('process', {mainBean: {name: '整烫'}}).id
  const lines = [first, second, ironing].map(processId => ({processId}))
  books.save('style', {mainBean: {id: styleId, ver}, processes: lines}, {keepsAll: true})
  // The two workers of `begin` don't iron, so it takes this one to make ironing a process that
  // somebody here can do.
  books.save('staff', {mainBean: {name: '孙丽娟', staffType: 2, processIds: [first, second, ironing].join()}})
  const [a = 0, b = 0, c = 0] = bundlesOf(cut(0, 10, 3)).map(({id}) => id)
  const handOut = (packageIds: number[], processId: number) =>
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds, workerId: workers[0], processId}})
  const scan = (id: number) => {
    const {processes} = ask('produce-cropping-record-detail-parseShortLink', {shortLink: `FP${id}`})
    return processes.map(({name}: Row) => name)
  }
  for (const id of [a, b, c]) {
    handOut([id], first)
    takeBack(id, 10)
  }
  const mainBean = {producePlanId: planId, processId: second, processVuzavadId: processors[0], price: 1}
  ask('process-out-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 10}]}})
  // One is lost: its bundle was there all the same.
  ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 9, qualityFlag: 1}]}})
  expect(scan(a)).toEqual(['车缝', '整烫'])
  // A third bundle would make 30 pieces sewn here and 10 outside, out of 30 cut. The whole request
  // is refused, not just the last bundle: the first two can be handed out right afterwards.
  expect(() => handOut([a, b, c], second)).toThrow('包1-3现在的工序是整烫，请重新扫码')
  handOut([a, b], second)
  expect(scan(c)).toEqual(['整烫'])
  // Taking back the hand-out of a frees its 10 pieces for c. From then on a counts as the bundle
  // that was outside and can only go on to ironing.
  const {lastStep} = ask('produce-plan-findPackage', {}).rows.find((row: Row) => row.id === a)
  ask('produce-plan-voidPackageStep', {id: lastStep.id})
  handOut([c], second)
  expect(scan(a)).toEqual(['整烫'])
  for (const id of [b, c]) takeBack(id, 10)
  // Cutting pays three bundles and sewing two: 30 + 20 = 50.
  expect(wages().sum.totalNum).toBe(50)
})

test('what was cut is what is in the valid bundles', () => {
  const factory = testFactory()
  const {ask} = factory
  const {planId, cells, cut, bundlesOf} = begin(factory)
  const sheet = () => {
    const [{croppingFlag, totalNum, croppedNum}] = ask('produce-plan-cropping-bill-list', {wrapper: true}).rows
    return [croppingFlag, totalNum, croppedNum]
  }
  // Four cells of 20 pieces are planned. The flag goes from 0, nothing cut, over 1, partly cut,
  // and 2, the planned number reached in all four cells, to 3 once the plan has been ended.
  expect(sheet()).toEqual([0, 80, 0])
  const record = cut(0, '10', '3')
  // One cell too many hides no other that is missing.
  expect(sheet()).toEqual([1, 80, 30])
  const {mainBean, details, matProductInfo} = ask('produce-plan-cropping-bill-getFull', {id: planId, wrapper: true})
  expect(mainBean).toMatchObject({croppingFlag: 1, croppedNum: 30})
  // 30 pieces are cut where 20 were planned, but the surplus of 10 isn't told as a difference.
  expect(details[0]).toMatchObject({num: 20, croppedNum: 30, diffNum: 0})
  expect(matProductInfo.spec1Names).toBe('黑色,本白')

  ask('produce-cropping-record-changeDetailNum', {id: String(bundlesOf(record)[0]?.id), num: '9'})
  const records = () => ask('produce-cropping-record-list', {relBillId: planId, pageSize: 0, wrapper: true}).rows
  expect([sheet()[2], records()[0]]).toMatchObject([29, {serialNum: 1, packageNum: 3, totalNum: 29}])
  // 29 + 3 × 20 = 89 pieces. When the first record is made void its 29 go with it, which leaves 60
  // and an empty first cell, and only the three bundles of these later cuts are still listed.
  for (const cell of [1, 2, 3]) cut(cell, 20)
  expect(sheet()).toEqual([2, 80, 89])
  ask('produce-cropping-record-deleteRecord', {id: record})
  expect(sheet()).toEqual([1, 80, 60])
  expect(ask('produce-plan-findPackage', {flag: 1}).total).toBe(3)

  expect(() => cut(0, 5, '')).toThrow('请输入包数')
  expect(() => cut(0, 5, 1001)).toThrow('一次最多裁1000包')
  // The id of the size stands where that of the colour belongs, so the plan has no such cell and
  // the cut must be refused.
  const other = {mainBean: {relBillId: planId}, preDetails: [{...cells[0], spec1Id: cells[0]?.spec2Id, num: 1}]}
  expect(() => ask('produce-cropping-record-saveFull', {jsonParam: other})).toThrow()
  ask('produce-plan-finish', {id: planId})
  expect(sheet()[0]).toBe(3)
  expect(() => cut(0, 1)).toThrow('已结束')
  expect(() => ask('produce-cropping-record-deleteRecord', {id: records()[0].id})).toThrow('已结束')
  checkSums(factory.db)
})

test('a wage is the sum of what was handed in, at the price that held that day', () => {
  const factory = testFactory()
  const {db, ask} = factory
  const {second, workers, styleId, cut, bundlesOf, handOut, takeBack, setPrices, wages} = begin(factory)
  const [worker] = workers
  const ids = bundlesOf(cut(0, 7, 4)).map(bundle => bundle.id)
  // Hands one bundle out and in and then moves its wage back in time. The update takes the newest
  // wage line, so it has to follow the hand-in directly, before another line is written.
  const work = (id: number, daysAgo: number, defects = 0) => {
    handOut([id])
    takeBack(id, 7 - defects, defects || undefined)
    db.run(sql`update wageLine set at = ${`${today(-daysAgo)} 10:00:00`} where id = (select max(id) from wageLine)`)
  }
  const totals = () => earned(db)
  work(ids[0], 3)
  work(ids[1], 1, 2)
  expect(totals()).toEqual([0, 0])
  // The first prices pay for all that was done so far.
  setPrices([0.125, 0.3])
  // 7 × 0.125 = 0.875 and, with two pieces defective, 5 × 0.125 = 0.625.
  expect(totals()).toEqual([0.875, 0.625])
  expect(() => setPrices([0.2])).toThrow('请选择开始按新工价计价的时间')
  setPrices([0.2], today(-1))
  // Only the work of yesterday falls into the new range and is priced again, at 5 × 0.2 = 1; that
  // of three days ago keeps its 0.125.
  expect(totals()).toEqual([0.875, 1])
  // A price of tomorrow changes nothing today.
  setPrices([5], today(1))
  work(ids[2], 0)
  expect(totals()).toEqual([0.875, 1, 1.4])
  expect(ask('fin-mat-process-price-findProcessPrice', {wrapper: true, searchToken: 'A1'}).rows).toMatchObject([
    {
      ...{matProductId: styleId, matProductCode: 'A1'},
      details: [
        {processName: '裁剪', price: 0.2, laterPrice: 5},
        {processId: second, processName: '车缝', price: 0.3},
      ],
    },
  ])

  // All on one day, so that all are of one month.
  db.run(sql`update wageLine set at = ${`${today()} 10:00:00`}`)
  // The exact sum is 0.875 + 1 + 1.4 = 3.275, which is told as 3.28. The pieces are 7 + 5 + 7 =
  // 19.
  expect(wages()).toMatchObject({
    rows: [{staffId: worker, totalNum: 19, salary: 3.28, qzCaption: {staffId: '王大勇'}}],
    sum: {totalNum: 19, salary: 3.28},
  })
  const own = {staffId: worker, pageSize: 0}
  expect(wages('staffSalaryDetailByDay', own)).toMatchObject({
    rows: [{date: today(), num: 19, total: 3.28}],
    sum: {num: 19, total: 3.28},
  })
  // Work on one process at two prices gives two rows: 7 pieces at 0.125, and 5 + 7 = 12 at 0.2.
  expect(wages('staffSalaryDetailByProduct', own)).toMatchObject({
    rows: [
      {matProductCode: 'A1', processName: '裁剪', price: 0.125, num: 7, total: 0.88},
      {price: 0.2, num: 12, total: 2.4},
    ],
    sum: {num: 19, total: 3.28},
  })
  // Another month, with December leading to 1, holds none of these lines, and an empty report has
  // sums of zero instead of missing ones.
  expect(wages('staffSalary', {month: (Number(today().slice(5, 7)) % 12) + 1}).sum).toEqual({totalNum: 0, salary: 0})
})

test('a hand-in that is put right in a later month stays in its own, at the price of its day, and so does the work after it', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  const {first, second, workers, cut, bundlesOf, handOut, takeBack, setPrices} = begin(factory)
  const [id = 0] = bundlesOf(cut(0, 10)).map(bundle => bundle.id as number)
  // The last valid step is looked up anew in each turn, because voiding one makes the step before
  // it the last.
  const undo = (steps: number) => {
    for (let i = 0; i < steps; i++) {
      const step = books.where('bundleLog', {bundleId: id, flag: 1}).at(-1)
      ask('produce-plan-voidPackageStep', {id: step?.id})
    }
  }
  // Expects the bundle to be with a worker at the first process: hands it in there, gives it to
  // the second worker and hands it in again. These are three steps, which is why `undo(3)` below
  // leads back to the first hand-out.
  const work = (good: number) => {
    takeBack(id, good, 10 - good)
    handOut([id], second, workers[1])
    takeBack(id, good)
  }
  const paid = () =>
    books.where('wageLine', {flag: 1}).map(({at, num, price}) => [at.slice(0, 10), num / 10_000, price / 10_000])
  handOut([id], first)
  work(10)
  const then = today(-40)
  // Moves the steps and wages written so far to 40 days ago, so that the void and its repair come
  // long after the work.
  for (const table of ['bundleLog', 'wageLine'])
    db.exec(`update ${table} set at = '${then} 10:00:00' where at > '${then}'`)
  setPrices([0.5, 2])
  setPrices([0.8, 3], today(-5))
  undo(3)
  // Entered again today, the work keeps its old day and the prices of that day, 0.5 and 2, not the
  // 0.8 and 3 that have held for five days. Only the count changes, from 10 to 9.
  work(9)
  const right = [
    [then, 9, 0.5],
    [then, 9, 2],
  ]
  expect(paid()).toEqual(right)
  // A second slip is no newer than the first.
  undo(1)
  takeBack(id, 9)
  expect([paid(), books.find('bundle', id).handInTime]).toEqual([right, `${then} 10:00:00`])
  // What is handed in days after the void is new work.
  undo(1)
  // The rows with `did = 6` are put on yesterday, so that a day lies between the void and the new
  // hand-in. That one is then dated today and paid at 3, while the first line keeps its day and
  // price.
  db.run(sql`update bundleLog set at = ${`${today(-1)} 10:00:00`} where did = 6`)
  takeBack(id, 9)
  expect(paid()).toEqual([right[0], [today(), 9, 3]])
})

test('work that pays nothing since its price begins later is named, and can be priced once its plan has ended', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {styleId, planId, second, cut, bundlesOf, handOut, takeBack, setPrices, wages} = begin(factory)
  const [id = 0] = bundlesOf(cut(0, 10)).map(bundle => bundle.id as number)
  setPrices([0.5])
  handOut([id])
  takeBack(id, 10)
  handOut([id], second)
  takeBack(id, 8, 2)
  // Sewing isn't piece-work as far as anybody knows.
  expect(wages().sum).toEqual({totalNum: 18, salary: 5})
  // As soon as a price is set, even for three days from now, the 8 sewn pieces are known as
  // piece-work that has no price yet, and are named in `unpriced`. Until then only the 10 × 0.5 =
  // 5 of cutting was told.
  setPrices([0, 2], today(3))
  expect(wages().sum).toEqual({totalNum: 18, salary: 5, unpriced: 'A1 车缝（8件）'})

  ask('produce-plan-finish', {id: planId})
  const {ver} = books.find('style', styleId ?? 0)
  const [cutting] = books.lines('style', 'processes', styleId ?? 0)
  books.save('style', {mainBean: {id: styleId, ver}, processes: [{processId: cutting?.processId}]}, {keepsAll: true})
  // With the style down to its first process and each price record switched off, the second
  // process shows only in the work that was done at it. It has to come up under `lost` to be
  // offered for pricing.
  for (const {id} of books.where('piecePrice', {flag: 1})) books.setFlag('piecePrice', id, 0)
  expect(ask('fin-mat-process-price-getByProductId', {matProductId: styleId}).lost).toEqual([
    {processId: second, processName: '车缝'},
  ])
  // No valid price stands any more, so this one needs no start date and pays for all earlier work:
  // 10 × 0.5 + 8 × 2 = 21.
  setPrices([0.5, 2])
  expect(wages().sum).toEqual({totalNum: 18, salary: 21})
})

test('wages are added up exactly and rounded once', () => {
  const factory = testFactory()
  const {ask} = factory
  const {planId, first, workers, cells, cut, bundlesOf, handOut, takeBack, setPrices, wages} = begin(factory)
  setPrices([0.118])
  // 28 bundles of 20 and one of 17 are 577 pieces, and 577 × 0.118 = 68.086, which is told as
  // 68.09.
  const bundles = [...bundlesOf(cut(0, 20, 28)), ...bundlesOf(cut(0, 17))]
  handOut(bundles.map(bundle => bundle.id))
  for (const {id, num} of bundles) takeBack(id, num)
  const own = {staffId: workers[0], pageSize: 0}
  expect(wages()).toMatchObject({rows: [{totalNum: 577, salary: 68.09}], sum: {salary: 68.09}})
  expect(wages('staffSalaryDetailByProduct', own)).toMatchObject({rows: [{total: 68.09}], sum: {total: 68.09}})

  // What he brings back of outsourced work too.
  const mainBean = {producePlanId: planId, processId: first, processVuzavadId: workers[0], price: 0.002}
  const details = [{...cells[0], num: 1, qualityFlag: 1}]
  ask('process-out-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 2}]}})
  // The worker stands where an outside factory would, so the receipts go to his own wage. Each is
  // worth 0.002, which is nothing when rounded alone, but 68.086 + 0.004 = 68.09 exactly. The
  // pieces go from 577 to 579.
  for (const _ of [1, 2]) ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details}})
  expect(wages('staffSalaryDetailByDay', own)).toMatchObject({rows: [{num: 579, total: 68.09}], sum: {total: 68.09}})
  expect(wages().rows).toMatchObject([{totalNum: 579, salary: 68.09}])
})

test('only the work that was seen is handed in, and what was defective is paid to nobody', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {planId, first, second, workers, cut, bundlesOf, handOut, takeBack} = begin(factory)
  const [bundle] = bundlesOf(cut(0, 10))
  const packageId = bundle?.id
  const scan = () => ask('produce-cropping-record-detail-parseShortLink', {shortLink: `FP${packageId}`})
  // Sends along the worker and the process that the phone had seen when it scanned, so that a
  // request based on an older state can be refused. `takeBack` leaves both out and takes the
  // bundle as it is now.
  const seenBack = (workerId: unknown, processId: number, more: Row) =>
    ask('produce-plan-returnPackage', {jsonParam: [{packageId, workerId, processId, ...more}]})
  handOut([packageId])
  expect(() => seenBack(workers[1], first, {qualityNum: 10})).toThrow('包1-1已经转给王大勇')
  takeBack(packageId, 8, 2)
  handOut([packageId], second, workers[1])
  // The other phone had scanned it before.
  expect(() => seenBack(workers[0], first, {qualityNum: 10})).toThrow('包1-1已经交包，现在由赵春燕做车缝')
  // Passing on can say from whom and at which process, too, and is refused here because that
  // process is over for the bundle.
  const over = {packageId, workerId: workers[0]}
  expect(() => ask('produce-plan-changeWorker', {...over, fromWorkerId: workers[1], processId: first})).toThrow(
    '已经交包',
  )
  expect(scan()).toMatchObject({num: 8, defectNum: 2})
  expect(ask('produce-plan-findPackage', {}).rows).toMatchObject([{num: 8, defectNum: 2}])
  // One was mended.
  seenBack(workers[1], second, {qualityNum: 9, defectNum: 1})
  // Wage lines hold numbers in ten-thousandths. The mended piece is paid at the second process,
  // where 9 + 1 make up the 10 again, but the first hand-in stays at 8.
  expect(books.where('wageLine', {}).map(({num}) => num / 10_000)).toEqual([8, 9])

  const [waits] = bundlesOf(cut(0, 5))
  const states = (produceFlags: string) =>
    ask('produce-plan-findPackage', {produceFlags, wrapper: true}).rows.map((row: Row) => row.qzCaption.produceFlag)
  expect([states('0'), states('2')]).toEqual([['待加工'], ['已完成']])
  ask('produce-plan-finish', {id: planId})
  // Once its plan has ended, a bundle that nobody began is listed as finished. It can still be
  // handed out, and then shows as being worked on.
  expect([states('0'), states('2')]).toEqual([[], ['已完成', '已完成']])
  const {billNo} = books.find('producePlan', planId)
  expect(ask('produce-plan-findPackage', {searchToken: billNo}).total).toBe(2)
  handOut([waits?.id])
  expect(states('1')).toEqual(['加工中'])
})

test('a corrected price changes its own process alone, from its day on, and nothing that is to hold later', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  const {first, second, styleId, cut, bundlesOf, handOut, takeBack} = begin(factory)
  const bundles = bundlesOf(cut(0, 10, 3)).map(({id}) => id as number)
  const daysAgo = [40, 20, 0]
  // One bundle is done 40 days ago, one 20 days ago and one today, each at both processes. `paid`
  // therefore gives three prices, from the oldest day to the newest.
  for (const [i, id] of bundles.entries())
    for (const processId of [first, second]) {
      handOut([id], processId)
      takeBack(id, 10)
      db.run(sql`update wageLine set at = ${`${today(-(daysAgo[i] ?? 0))} 10:00:00`}
        where id = (select max(id) from wageLine)`)
    }
  const paid = (processId: number) => books.where('wageLine', {processId}).map(({price}) => price / 10_000)
  // Sends a single process, so that a look at the other one shows whether it was left alone.
  // Without `from` no start date is sent.
  const set = (processId: number, price: string, from?: number) =>
    ask('fin-mat-process-price-set', {
      jsonParam: {
        matProductId: styleId,
        salaryRerunStartDate: from === undefined ? undefined : today(from),
        details: [{processId, price}],
      },
    })
  const shown = () => ask('fin-mat-process-price-getByProductId', {matProductId: styleId}).details
  set(first, '0.5')
  // Sewing was done before anybody had priced it.
  set(second, '2', -30)
  // Without a date 0.5 holds for all three days. The 2 holds from 30 days ago, so the work of 40
  // days ago stays at 0.
  expect([paid(first), paid(second)]).toEqual([
    [0.5, 0.5, 0.5],
    [0, 2, 2],
  ])
  set(second, '3', 5)
  set(first, '0.6', -10)
  // The 3 is already set for five days from now when 2.5 is set from today: the work of today gets
  // 2.5, and the 3 remains as `laterPrice`.
  set(second, '2.5', 0)
  expect([paid(first), paid(second)]).toEqual([
    [0.5, 0.5, 0.6],
    [0, 2, 2.5],
  ])
  expect(shown()).toMatchObject([{price: 0.6}, {price: 2.5, laterPrice: 3, laterDate: today(5)}])
  // The same figure again, for days on which another one held.
  set(first, '0.6', -50)
  // A zero takes the price away from its day on, including the 2.5 of today, but not the 3 that is
  // to hold later.
  set(second, '0', -25)
  expect([paid(first), paid(second)]).toEqual([
    [0.6, 0.6, 0.6],
    [0, 0, 0],
  ])
  expect(shown()).toMatchObject([{price: 0.6}, {price: 0, laterPrice: 3}])
  expect(() => ask('fin-mat-process-price-set', {jsonParam: {matProductId: styleId, details: []}})).toThrow(
    '请输入工价',
  )

  // A price for a later day that was taken back says nothing on that day, whatever was set since.
  set(first, '0.9', 10)
  // The 0.6 that holds already is set for the day of the 0.9 and so cancels it. The 0.7 of today
  // then runs on through that day, which `priceOf` gives as 7000, in ten-thousandths.
  set(first, '0.6', 10)
  set(first, '0.7', 0)
  expect(priceOf(db, {productId: styleId, processId: first, at: today(10)})).toBe(7000)
  // What was said to hold on a later day does, though it held before: also once it was said twice.
  for (const _ of [1, 2]) set(first, '0.7', 10)
  // The 0.7 was named for day 10, so it holds there again after 0.75 has taken over from today.
  set(first, '0.75', 0)
  expect([0, 10].map(day => priceOf(db, {productId: styleId, processId: first, at: today(day)}))).toEqual([7500, 7000])
  set(first, '0.75', 10)
  set(first, '0.7', 0)
  expect(shown()[0]).not.toHaveProperty('laterPrice')
  // What was typed again for days gone by is paid as before them, though no price stands there.
  set(first, '0.6', -1)
  expect([paid(first), books.lines('piecePrice', 'details', books.where('piecePrice', {flag: 1})[0]?.id ?? 0)]).toEqual(
    [[0.6, 0.6, 0.6], expect.not.arrayContaining([expect.objectContaining({startDate: today(-1)})])],
  )

  // An older app sends all prices, and leaves out what was emptied: only what differs was typed.
  const setAll = (prices: Row, from: number) =>
    ask('fin-mat-process-price-set', {
      jsonParam: {
        matProductId: styleId,
        seen: books.where('piecePrice', {matProductId: styleId, flag: 1})[0]?.id,
        salaryRerunStartDate: today(from),
        details: Object.entries(prices).map(([processId, price]) => ({processId, price})),
      },
    })
  set(second, '2', -15)
  set(first, '0.8', 0)
  // The 0.8 starts today, so only the newest line of the first process has it. If the full list
  // sent next were taken as typed, its 0.8 would reach back 50 days and change the two older lines
  // as well.
  const firstPaid = paid(first)
  setAll({[first]: '0.8', [second]: '2.2'}, -50)
  expect([paid(first), paid(second)]).toEqual([firstPaid, [2.2, 2.2, 2.2]])
  // The second process had a price and is left out of the list, which takes its price away from 50
  // days ago on.
  setAll({[first]: '0.8'}, -50)
  expect([paid(first), paid(second)]).toEqual([firstPaid, [0, 0, 0]])

  // A process that the style has lost is still done in older plans.
  const {ver} = books.find('style', styleId)
  books.save('style', {mainBean: {id: styleId, ver}, processes: [{processId: second}]}, {keepsAll: true})
  const {lost} = ask('fin-mat-process-price-getByProductId', {matProductId: styleId})
  expect(lost).toMatchObject([{processId: first}])
})

test('older prices, of all processes together, say the same for each day when each process has its own', () => {
  // With 0 this gives a day 00, which is no real date but sorts as text before day 01, and so
  // stands for a moment before each possible start.
  const day = (from: number) => `2026-05-0${from}`
  const older = fc.record({from: fc.integer({min: 1, max: 9}), prices: fc.tuple(fc.nat(3), fc.nat(3))})
  fc.assert(
    fc.property(fc.array(older, {minLength: 1, maxLength: 6}), sets => {
      const factory = testFactory()
      const {books, db} = factory
      const {
        processes,
        styles: [matProductId = 0],
      } = worldOf(factory)
      // Each older record holds the prices of all processes at once and replaces the one before
      // it, so only the last stays valid. The first has no start date, and a price of 0 makes no
      // line.
      for (const [i, {from, prices}] of sets.entries()) {
        for (const {id} of books.where('piecePrice', {flag: 1})) books.setFlag('piecePrice', id, 0)
        const details = processes.map((processId, process) => ({processId, price: prices[process]}))
        const mainBean = {matProductId, ...(i && {salaryRerunStartDate: day(from)})}
        books.save('piecePrice', {mainBean, details: details.filter(({price}) => price)})
      }
      carryPricesOver(db)
      for (const today of [0, 1, 2, 3, 4, 5, 6, 7, 8, 9]) {
        // On the days it covers a later record wins over the earlier ones, whatever the order of
        // their starts. With starts 5, 7 and 3 in turn, day 8 has the prices of the third record,
        // and day 1 falls back to the first, whose start doesn't count.
        const held = sets.findLast(({from}, i) => !i || from <= today)
        const priced = processes.map(processId =>
          priceOf(db, {productId: matProductId, processId, at: `${day(today)} 10:00:00`}),
        )
        // The day is in both lists so that a failure tells which one was wrong.
        expect([today, priced]).toEqual([today, held?.prices.map(price => price * 10_000)])
      }
      db.close()
    }),
    {numRuns: 40},
  )
})

test('a ticket that was printed here can be scanned here', async () => {
  const factory = testFactory()
  const {answer, sessionId, house, ask} = factory
  const {cut, bundlesOf, handOut} = begin(factory)
  const record = cut(0, 12, 2)
  const config = (more: Row): number =>
    answer({apiKey: 'qz-print-printer-save', sessionId, jsonParam: {scene: '0', ...more}}).data.id
  const print = (printConfigId: number): string =>
    ask('produce-cropping-record-getPrintPackageTicketXml', {id: record, printConfigId}).content
  const content = print(config({connectTypeId: 1}))

  const printer = house.printers.find('JV98-01')
  printer.speed = Number.POSITIVE_INFINITY
  // The same object has to serve for connecting, writing and disconnecting; its two callbacks have
  // nothing to do here.
  const link = {heard() {}, lost() {}}
  printer.connect(link)
  await printer.write(link, toGb18030(content))
  printer.disconnect(link)
  const [{tickets = [], notes} = {}] = house.outbox.entries as {tickets?: never[]; notes?: string[]}[]
  // Arrays are matched by length too, so there must be exactly two tickets, one for each bundle.
  expect([notes, tickets]).toMatchObject([
    undefined,
    [{text: expect.stringMatching(/S 12件\n黑色\n包号 1-1/)}, {copies: 1}],
  ])

  // The second ticket is drawn, turned into a PNG and read back from the picture, so the code is
  // checked as it is on paper and not as it was sent.
  const picture = await sharp(Buffer.from(pictureOf(tickets[1] as never)))
    .png()
    .toBuffer()
  const [code = ''] = await codesIn(new Blob([new Uint8Array(picture)]))
  const bundle = ask('produce-cropping-record-detail-parseShortLink', {shortLink: code.replace('QRCode ', '')})
  expect(bundle.packageNo).toBe('1-2')
  // Another factory's server has a bundle with that number, too.
  const [own = '', sign = ''] = code.replace('QRCode ', '').split('-')
  const foreign = `${own}-${sign === 'BBBB' ? 'CCCC' : 'BBBB'}`
  expect(sign).toMatch(/^[B-T]{4}$/)
  expect(ask('produce-cropping-record-detail-parseShortLink', {shortLink: foreign})).toBe(null)
  handOut([bundle.id])

  // With this kind of connection the request gives no content back; the job shows up in the
  // outbox, addressed to the print program.
  expect(print(config({connectTypeId: 4, params: {proxyId: '8'}}))).toBe('')
  expect(house.outbox.entries[0]).toMatchObject({
    kind: '打印',
    title: expect.stringMatching(/^菲票 A1/),
    to: 'PC打印程序 8',
  })
  expect(bundlesOf(record)).toHaveLength(2)
})

test('who does a piece, of which plan, and for how much is told where there are two of a name', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {styleId, first, cells, workers, cut, bundlesOf, handOut, takeBack, setPrices, wages} = begin(factory)
  // Two more workers share the first one's name, and the second worker of `begin` is switched off
  // and no longer offered. Those with a phone are told apart by its last four digits.
  const namesake = books.save('staff', {mainBean: {name: '王大勇', phone: '13500002468', staffType: 2}}).id
  books.save('staff', {mainBean: {name: '王大勇', phone: '13500001357', staffType: 2}})
  books.setFlag('staff', workers[1] ?? 0, 0)
  const offered = () =>
    ask('staff-listByProcess', {flag: 1, wrapper: true, orderBy: 'id'}).rows.map(({name}: Row) => name)
  // One without a phone has his name alone.
  expect(offered()).toEqual(['黄秀英', '王大勇', '王大勇 2468', '王大勇 1357'])

  const [a] = bundlesOf(cut(0, 10))
  const plan = {productId: styleId, plannedDeliveryDate: today()}
  // New plans of a style are made one after another.
  ask('produce-plan-finish', {id: books.find('bundle', a?.id).producePlanId})
  const relBillId = ask('produce-plan-saveFull', {
    jsonParam: {producePlan: plan, products: [{...cells[0], num: 10}]},
  }).id
  const jsonParam = {mainBean: {relBillId}, preDetails: [{...cells[0], num: 10, packageCount: 1}]}
  const [b] = bundlesOf(ask('produce-cropping-record-saveFull', {jsonParam}).id)
  handOut([b?.id], first, namesake)
  // Both bundles are numbered 1-1, in different plans, so the message has to name the style and
  // the plan as well as the worker's digits.
  expect(() => handOut([a?.id, b?.id])).toThrow(
    `A1 ${books.find('producePlan', relBillId).billNo}：包1-1已由王大勇 2468领走`,
  )

  takeBack(b?.id, 10)
  // Voiding the hand-in takes its wage away, and handing in once more counts the 10 pieces once,
  // not twice.
  const slip = books.where('bundleLog', {bundleId: b?.id, flag: 1}).at(-1)
  ask('produce-plan-voidPackageStep', {id: slip?.id})
  expect(wages().sum).toEqual({totalNum: 0, salary: 0})
  takeBack(b?.id, 10)
  expect(wages()).toMatchObject({rows: [{qzCaption: {staffId: '王大勇 2468'}}], sum: {unpriced: 'A1（10件）'}})
  const priceFor = (processingVuzavadId: unknown) =>
    ask('process-out-bill-getProcessLastOutPrice', {matProductId: styleId, processId: first, processingVuzavadId}).val
  // Neither a piece price nor an earlier bill for this worker exists yet, so there is nothing to
  // propose.
  expect(priceFor(namesake)).toBeUndefined()
  setPrices([0.6])
  expect([priceFor(namesake), wages().sum]).toEqual([0.6, {totalNum: 10, salary: 6}])
  // What he was last given counts until the piece price is another one: a raise reaches him.
  const give = (price: number) => {
    const mainBean = {producePlanId: relBillId, processId: first, processVuzavadId: namesake, price}
    return ask('process-out-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 1}]}}).id
  }
  // Each bill is written before the price is asked, so the list shows what the last bill left:
  // 0.5, then 0.6.
  const prices = [0.5, 0.6].flatMap(price => {
    give(price)
    return priceFor(namesake)
  })
  setPrices([0.6, 2], today())
  prices.push(priceFor(namesake))
  // Setting 0.6 again changed nothing, but 0.7 is a new piece price and goes before the 0.6 he was
  // last given. The bill at 0.65 comes later and counts in its turn, until it is made void and 0.7
  // holds again.
  setPrices([0.7, 2], today())
  prices.push(priceFor(namesake))
  const id = give(0.65)
  prices.push(priceFor(namesake))
  // What was made void was never agreed.
  ask('process-out-bill-deleteBill', {id})
  expect([...prices, priceFor(namesake)]).toEqual([0.5, 0.6, 0.6, 0.7, 0.65, 0.7])
})

test('what can be sent out is there: cut or done well in the house, and not worked on there', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {planId: producePlanId, first, second, processors, cells, cut, bundlesOf, handOut, takeBack} = begin(factory)
  books.change('process', first, {consumerMatTypeBit: 1})
  const open = (processId: number) =>
    ask('process-receive-bill-detail-getShouldOutNumForProcess', {producePlanId, processId}).processSummary.map(
      ({num}: Row) => num,
    )
  const bundles = bundlesOf(cut(0, 5, 3)).map(({id}) => id as number)
  const [a = 0, b = 0] = bundles
  // 15 of the 20 pieces in the first cell are cut, so 5 can still go out for cutting and 15 for
  // sewing.
  expect([open(first), open(second)]).toEqual([
    [5, 20, 20, 20],
    // Of the others nothing is cut yet.
    [15, 0, 0, 0],
  ])
  handOut(bundles)
  takeBack(a, 3, 2)
  takeBack(b, 5)
  // These are the 3 good pieces of a, the 5 of b, and the 5 of the third bundle, which isn't back
  // from cutting yet.
  expect(open(second)[0]).toBe(13)
  handOut([a, b], second)
  // Bundles a and b are now being sewn here and leave the count, 13 - 8 = 5. Handing a in doesn't
  // bring its pieces back, as they are sewn by then.
  expect(open(second)[0]).toBe(5)
  takeBack(a, 3)
  expect(open(second)[0]).toBe(5)
  const mainBean = {producePlanId, processId: second, processVuzavadId: processors[0], price: 1}
  ask('process-out-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 4}]}})
  expect(open(second)).toEqual([1, 0, 0, 0])
})

test('the last step of a bundle can be taken back, with its wage, until its pieces have gone on', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {planId, first, second, workers, cells, garmentWarehouses, cut, bundlesOf, handOut, takeBack, wages} =
    begin(factory)
  const record = cut(0, 10)
  const packageId = bundlesOf(record)[0]?.id
  const last = () => ask('produce-plan-findPackage', {wrapper: true}).rows[0].lastStep
  // The default is worked out at each call, so `undo()` voids whatever is the last step at that
  // moment. `ver` goes along, which lets the same request be sent twice without harm.
  const undo = (step = last()) => ask('produce-plan-voidPackageStep', {id: step.id, ver: step.ver})
  const state = () => {
    const {produceFlag, currentProcessId, workerId, qualityNum, defectNum} = books.find('bundle', packageId)
    return [produceFlag, currentProcessId, workerId, qualityNum / 10_000, defectNum / 10_000]
  }
  expect(last()).toBeUndefined()
  handOut([packageId])
  ask('produce-plan-changeWorker', {packageId, workerId: workers[1]})
  takeBack(packageId, 10)
  const wrong = last()
  expect(wrong).toMatchObject({opName: '交包', staffName: '赵春燕', processName: '裁剪', qualityNum: 10, defectNum: 0})
  undo()
  // Pressed again, since the answer was lost, it has been done.
  undo(wrong)
  // The second press changed nothing more: the bundle is back with the second worker at the first
  // process, and its wage is gone. Sent without `ver`, the same request is refused.
  expect([state(), wages().sum.totalNum]).toEqual([[1, first, workers[1], 0, 0], 0])
  expect(() => ask('produce-plan-voidPackageStep', {id: wrong.id})).toThrow('刚刚有人处理过')
  // Handed over by mistake, too.
  undo()
  expect(state()).toEqual([1, first, workers[0], 0, 0])
  // The clock goes on while it is entered: its wage is found all the same.
  let time = Date.now()
  // Each reading of the clock is a second later than the one before, so the entries of one hand-in
  // can get different times. The real clock is put back directly after it.
  const clock = vi.spyOn(Date, 'now').mockImplementation(() => (time += 1000))
  takeBack(packageId, 9, 1)
  clock.mockRestore()
  handOut([packageId], second)
  undo()
  // Taking back the hand-out leaves the bundle waiting for the second process, with the worker and
  // the 9 and 1 of the first process as they were.
  expect(state()).toEqual([0, second, workers[0], 9, 1])
  handOut([packageId], second)
  takeBack(packageId, 9)
  expect(wages().sum.totalNum).toBe(18)

  // What is in stock, or was sent out since, rests on it.
  const stockIn = ask('trade-inv-produce-plan-saveFull', {
    jsonParam: {
      mainBean: {producePlanId: planId},
      details: [{...cells[0], invId: garmentWarehouses[0], qualityFlag: 1, num: 1}],
    },
  })
  // `expect` calls `undo` without arguments, so it tries the last step. The refusal must leave the
  // state and the wages alone: the bundle is finished, and 9 + 9 = 18 pieces are paid.
  expect(undo).toThrow('已经入库，请先作废生产入库单')
  expect([state()[0], wages().sum.totalNum]).toEqual([2, 18])
  ask('trade-inv-produce-plan-deleteBill', {id: stockIn.id})
  // Four steps are left, two hand-ins and two hand-outs. They go from the newest to the oldest
  // until the bundle is as it was when it was cut.
  undo()
  undo()
  undo()
  undo()
  expect([state(), last()]).toEqual([[0, first, null, 0, 0], undefined])
  const {packageLogs} = ask('produce-cropping-record-log', {packageId, wrapper: true})
  // Voiding adds an entry to the log, and the newest comes first.
  expect(packageLogs.slice(0, 3).map(({opName}: Row) => opName)).toEqual(['作废领包', '作废交包', '作废领包'])
  // Nobody has it any more: its cutting was a slip as well.
  ask('produce-cropping-record-changeDetailNum', {id: packageId, num: '9'})
  ask('produce-cropping-record-deleteRecord', {id: record})
  checkSums(factory.db)
})

/**
 * Repeated names in `does` are weights: hand-outs and hand-ins come three times as often as cuts.
 * Actions read the other fields in their own way: `chosen` picks the bundle or the cell and
 * decides on a flaw, and `num` is a number of pieces or a price in cents.
 */
const someBundle = fc.record({
  does: fc.constantFrom(
    ...['cut', 'void', 'out', 'out', 'out', 'over', 'back', 'back', 'back', 'undo', 'undo', 'count', 'price'],
  ),
  chosen: fc.nat(30),
  worker: fc.nat(1),
  num: fc.integer({min: 1, max: 9}),
  daysAgo: fc.nat(3),
})

// The first cell is planned with 20 pieces: 12 are sent out and received, and 8 are cut here. More
// has come back from outside than was cut in the house, and the 8 must still pass both processes
// and be paid.
test('a factory that makes the larger part of a plan by itself keeps nobody here from the rest', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {planId, first, second, cells, processors, cut, bundlesOf, handOut, takeBack} = begin(factory)
  books.save('staff', {mainBean: {name: '孙丽娟', staffType: 2, processIds: [first, second].join()}})
  const mainBean = {producePlanId: planId, processId: second, processVuzavadId: processors[0], price: 1}
  ask('process-out-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 12}]}})
  ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details: [{...cells[0], num: 12, qualityFlag: 1}]}})
  const [bundle] = bundlesOf(cut(0, 8))
  for (const processId of [first, second]) {
    handOut([bundle?.id], processId)
    takeBack(bundle?.id, 8)
  }
  expect(books.where('wageLine', {}).map(({num}) => num / 10_000)).toEqual([8, 8])
})

test('flaws that were found outside keep no other bundle’s step from being taken back', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const {styleId, planId, first, second, workers, cells, processors, cut, bundlesOf, takeBack} = begin(factory)
  const {ver} = books.find('style', styleId)
  const ironing: number = books.save('process', {mainBean: {name: '整烫'}}).id
  const lines = [first, second, ironing].map(processId => ({processId}))
  books.save('style', {mainBean: {id: styleId, ver}, processes: lines}, {keepsAll: true})
  books.save('staff', {mainBean: {name: '孙丽娟', staffType: 2, processIds: [first, second, ironing].join()}})
  const [a = 0, b = 0, c = 0] = bundlesOf(cut(0, 10, 3)).map(({id}) => id)
  const work = (packageId: number, processId: number, good = 10, flawed = 0) => {
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds: [packageId], workerId: workers[0], processId}})
    takeBack(packageId, good, flawed)
  }
  // On a receipt the position gives the `qualityFlag`, so `[9, 1]` is 9 pieces with flag 1 and one
  // with flag 2. A bill that goes out has no flag.
  const outside = (bill: string, processId: number, nums: number[]) =>
    ask(`process-${bill}-bill-saveFull`, {
      jsonParam: {
        mainBean: {producePlanId: planId, processId, processVuzavadId: processors[0], price: 1},
        details: nums.map((num, i) => ({...cells[0], num, ...(bill === 'receive' && {qualityFlag: i + 1})})),
      },
    })
  for (const id of [a, b, c]) work(id, first)
  outside('out', second, [10])
  outside('receive', second, [9, 1])
  work(b, second)
  work(c, second)
  work(a, ironing, 9, 1)
  // Bundle a went to ironing as the one that was sewn outside, so these 10 pieces must rest on b
  // or c. One of the two can be undone, here c; after that the other has to stay.
  outside('out', ironing, [10])
  const undo = (bundleId: number) => {
    const {lastStep} = ask('produce-plan-findPackage', {}).rows.find((row: Row) => row.id === bundleId)
    ask('produce-plan-voidPackageStep', {id: lastStep.id})
  }
  undo(c)
  expect(() => undo(b)).toThrow('已经外发')
})

// Plays 15 random histories of 30 to 60 steps on the server and on a model in the test, and
// compares bundles, counts, logs and wages after each action that was played.
test('whatever happens to bundles, what was cut is in them, and each wage is the price of its day', () => {
  fc.assert(
    fc.property(fc.array(someBundle, {minLength: 30, maxLength: 60, size: 'max'}), steps => {
      const factory = testFactory()
      const {ask, db} = factory
      const {planId, processes, workers, cut, bundlesOf, handOut, takeBack, setPrices, wages} = begin(factory)
      /** Where a bundle is, how many of it are defective, and what was paid for it. */
      type State = {worker?: number; done: number; flaws: number; paid: number}
      // `before` is a stack of the states that can still be brought back, while `steps` counts the
      // entries in the log and goes up with an undo, too.
      type Known = State & {id: number; record: number; num: number; before: State[]; steps: number}
      const isUsed = ({before}: Known) => before.length > 0
      // The old values are copied onto the stack before they are overwritten, or an undo would
      // bring back the new ones.
      const step = (bundle: Known, state: Partial<State>) => {
        const {worker, done, flaws, paid} = bundle
        bundle.before.push({worker, done, flaws, paid})
        Object.assign(bundle, state, {steps: bundle.steps + 1})
      }
      let bundles: Known[] = []
      let cents = 0
      const shown = (): Map<number, Row> =>
        new Map(ask('produce-plan-findPackage', {flag: 1, pageSize: 500}).rows.map((row: Row) => [row.id, row]))
      // The model decides whether an action is allowed, and if it isn't, the server must refuse
      // it. Each action calls the server before it touches the model, so a refusal leaves the
      // model as it was.
      const attempt = (isRight: boolean, run: () => unknown) => {
        if (isRight) return run()
        expect(run).toThrow()
      }
      for (const {does, chosen, worker, num, daysAgo} of steps) {
        // Without bundles the remainder is NaN and `bundle` is undefined, so only a cut or a price
        // is played then.
        const bundle = bundles[chosen % bundles.length]
        if (does === 'cut') {
          const record = cut(chosen % 4, num, 2)
          bundles.push(
            ...bundlesOf(record).map(({id}) => ({id, record, num, done: 0, flaws: 0, paid: 0, before: [], steps: 0})),
          )
        } else if (does === 'price') {
          // The second process pays twice as much.
          setPrices([num / 100, num / 50], cents ? today(-daysAgo) : undefined)
          // From here on `cents` is at least 1, which makes the next pricing send a start date.
          cents = num
        } else if (!bundle) continue
        else if (does === 'void') {
          const {record} = bundle
          // A record is made void as a whole, so one bundle with a step that wasn't undone keeps
          // its neighbour in place, too.
          attempt(!bundles.some(other => other.record === record && isUsed(other)), () => {
            ask('produce-cropping-record-deleteRecord', {id: record})
            bundles = bundles.filter(other => other.record !== record)
          })
        } else if (does === 'out')
          attempt(bundle.worker === undefined && bundle.done < 2, () => {
            handOut([bundle.id], processes[bundle.done], workers[worker])
            step(bundle, {worker})
          })
        else if (does === 'over')
          attempt(bundle.worker !== undefined && bundle.worker !== worker, () => {
            ask('produce-plan-changeWorker', {packageId: bundle.id, workerId: workers[worker]})
            step(bundle, {worker})
          })
        else if (does === 'undo') {
          const {lastStep} = shown().get(bundle.id) ?? {}
          attempt(isUsed(bundle), () => {
            ask('produce-plan-voidPackageStep', {id: lastStep.id})
            // The popped state brings back worker, progress, flaws and pay together. `steps` goes
            // on counting upwards, because the void is logged as well.
            Object.assign(bundle, {worker: undefined}, bundle.before.pop(), {steps: bundle.steps + 1})
          })
        } else if (does === 'count')
          attempt(!isUsed(bundle), () => {
            ask('produce-cropping-record-changeDetailNum', {id: bundle.id, num})
            bundle.num = num
          })
        else
          attempt(bundle.worker !== undefined, () => {
            // A bundle of one piece gets no flaw, so at least one good piece is handed in.
            const flaws = bundle.num > 1 ? chosen % 2 : 0
            takeBack(bundle.id, bundle.num - flaws, flaws)
            // `paid` counts in units of the first price, and the second process weighs 2 because
            // it pays twice as much. 5 good pieces there add 10, which at a price of 4 cents are
            // 40 cents.
            const paid = bundle.paid + (bundle.num - flaws) * (bundle.done + 1)
            step(bundle, {worker: undefined, done: bundle.done + 1, flaws, paid})
          })

        const rows = shown()
        for (const {id, num, worker, done, flaws, steps} of bundles) {
          const {produceFlag, currentProcessId, ...row} = rows.get(id) ?? {}
          const state = worker === undefined ? (done < 2 ? 0 : 2) : 1
          // After the second process `done` is 2, but the bundle goes on showing that process, so
          // the index stops at 1. `does` stands in both lists to tell which action led to a
          // failure.
          expect([does, produceFlag, currentProcessId]).toEqual([does, state, processes[Math.min(done, 1)]])
          expect([does, row.num, row.defectNum]).toEqual([does, num - flaws, flaws])
          if (worker !== undefined) expect([does, row.workerId]).toEqual([does, workers[worker]])
          expect(ask('produce-cropping-record-log', {packageId: id}).packageLogs).toHaveLength(steps)
        }
        // Flawed pieces were cut as well, so the whole `num` counts here. Bundles of void records
        // have already left the list.
        const cutNum = bundles.reduce((sum, {num}) => sum + num, 0)
        const {mainBean} = ask('produce-plan-cropping-bill-getFull', {id: planId})
        expect([does, mainBean.croppedNum]).toEqual([does, cutNum])
        // All work is of today, for which the newest price holds.
        const earned = bundles.reduce((sum, {paid}) => sum + paid, 0) * cents
        const {sum, rows: earners} = wages()
        // The prices are whole cents, so rounding only takes out the error of floating-point
        // numbers.
        expect([does, Math.round(sum.salary * 100)]).toEqual([does, earned])
        const byWorker = earners.map(({staffId}: Row) => staffId)
        // Both reports, asked worker by worker, must add up to the same amount as the wage list.
        for (const report of ['staffSalaryDetailByDay', 'staffSalaryDetailByProduct']) {
          const totals = byWorker.map((staffId: number) => wages(report, {staffId, pageSize: 0}).sum.total * 100)
          expect(Math.round(totals.reduce((sum: number, total: number) => sum + total, 0))).toBe(earned)
        }
      }
      checkSums(db)
      db.close()
    }),
    {numRuns: 15},
  )
})
