/*
 * Books orders, cuts, sendings, receipts and hand-ins in a test factory and compares the figures
 * that follow with what they should be. One-line examples go through `play`, which builds a plan,
 * enters the steps from left to right and gives back the plan with its bundles by letter; longer
 * tests start from such a line and go on by hand. Random histories come after them: `Floor` moves
 * real pieces and holds the books against them, `entries` compares two plans that should end
 * alike, and the last test looks for figures below 0. The random tests share one factory between
 * their runs, and each run makes a plan of its own. Refusals are thrown, and stored numbers are
 * 10,000 times the pieces.
 */
import fc from 'fast-check'
import {expect, test} from 'vitest'
import {cellFlow} from '../../server/ledger/flow'
import {carryFlowsOver, followAll} from '../../server/ledger/olderFlows'
import {showBundles} from '../../server/ledger/waitingBundles'
import {sql} from '../../server/store/db'
import {type TestFactory, testFactory} from './factory'
import {type FlowPlan, flowPlan} from './flowPlan'

/** What is booked, and the figures that follow. `*` is done by nobody here; 9+1+0 is good, defective, scrap. */
const examples = `
20 ordered (裁剪 车缝), cut 5 5, 车缝 a b, stock 5, again a b | stock in: 5
20 ordered (裁剪 车缝), early 10, send 车缝 10, back 车缝 10 | stock in: 0; let in: 10
40 ordered, send 裁剪 20, back 裁剪 20, send 车缝 20, back 车缝 20, cut 10 10 | open a: 车缝 or 整烫; to send 车缝: 20
20 ordered (裁剪 车缝), cut 5 5 5 5, 车缝 a b c 4+1, send 车缝 3, back 车缝 3 | open d: 车缝; stock in: 15
40 ordered, cut 4 4, send 车缝 8 | open a: none; to send 车缝: 0; list a: 车缝
8 ordered, cut 8, send 车缝 8, back 车缝 7 | open a: 整烫; list a: 整烫
8 ordered, cut 8, 车缝 a, send 整烫 8, back 整烫 8 | list a: done; stock in: 8
10 ordered (裁剪 车缝), cut 10, send 车缝 10, back 车缝 9+1, send 车缝 1, back 车缝 1 | stock in: 10
40 ordered, cut 20, send 车缝 12, back 车缝 10+2, send 车缝 10, back 车缝 10 | to cut: 20; to send 整烫: 20
40 ordered (裁剪 车缝), cut 20, send 车缝 12, back 车缝 7+5, send 车缝 11, back 车缝 11 | to cut: 20; stock in: 20
40 ordered (裁剪 车缝), cut 20, send 车缝 20, send 车缝 2, back 车缝 18+2, back 车缝 2 | to cut: 20; stock in: 20
40 ordered (裁剪 车缝), send 车缝 10, back 车缝 0+10 | to cut: 30
19 ordered (裁剪 车缝), send 车缝 18, back 车缝 17+1, send 车缝 1, back 车缝 1 | to cut: 0
19 ordered (裁剪 车缝), cut 11, send 车缝 18, send 车缝 1, back 车缝 17+1, back 车缝 1 | to cut: 0
40 ordered (裁剪 车缝), send 车缝 10, send 车缝 4, back 车缝 8+6 | to cut: 26
3 ordered (裁剪 车缝), cut 2, send 车缝 2, back 车缝 2, send 车缝 1, back 车缝 0+1 | to cut: 0
3 ordered (裁剪 车缝), cut 2, send 车缝 2, send 车缝 1, back 车缝 2, back 车缝 0+1 | to cut: 0
40 ordered (裁剪 车缝), cut 20, send 车缝 20, send 车缝 2, back 车缝 9+1, back 车缝 9+1, back 车缝 2 | to cut: 20; stock in: 20
10 ordered, send 裁剪 10, back 裁剪 9+0+1 | to cut: 9; to send 车缝: 9
10 ordered, send 裁剪 10, back 裁剪 11, cut 11 | to cut: 0; open a: 车缝
10 ordered, send 裁剪 10, cut 4, back 裁剪 10 | to cut: 6
40 ordered, send 裁剪 10, back 裁剪 8+0+2, send 车缝 8, send 车缝 5 乙 | to cut: 25
37 ordered, switch on, cut 37, send 车缝 37, back 车缝 35+1+1 | stock in: 35
4 ordered, cut another | to send 车缝: 0; to send 裁剪: 4
47 ordered, cut 47, 车缝 a, switch on, early 35 | to send 整烫: 12
20 ordered, cut 10 10, 车缝 a, 车缝 b taken | ring 裁剪: 20/20; ring 车缝: 10/20
20 ordered, send 车缝 12, back 车缝 12, cut 8 | open a: 车缝 or 整烫; to send 车缝: 8
40 ordered, cut 10 10, send 车缝 20, send 裁剪 20 | open a: 车缝
10 ordered, cut 10, send 车缝 6 | open a: none; to send 车缝: 4
20 ordered, cut 10 10, 车缝 a, send 车缝 10, send 整烫 10 | open a: 整烫; to send 整烫: 10
20 ordered (裁剪 印花* 车缝), cut 10 10, send 印花 20 | open a: 车缝
20 ordered (裁剪* 车缝 整烫), cut 10 | open a: 车缝; list a: 车缝
20 ordered (车缝 整烫), cut 10, send 车缝 10 | open a: none; to send 车缝: 0
40 ordered, send 车缝 15 | to send 车缝: 25; to cut: 25
60 ordered, cut 20, send 车缝 10, back 车缝 20, cut 5, send 车缝 10 | to cut: 35; to send 车缝: 5
60 ordered, cut 10 10, send 车缝 20, send 裁剪 20, back 裁剪 20 | to cut: 40
60 ordered, send 裁剪 20, back 裁剪 20, cut 10 10, send 车缝 20, send 裁剪 20, back 裁剪 20 | to cut: 40
60 ordered, send 车缝 20, send 裁剪 20, back 裁剪 20, cut 10 10 | to cut: 20; to send 裁剪: 20
60 ordered, send 裁剪 20, send 车缝 20, back 裁剪 20 | to cut: 40; to send 车缝: 0
60 ordered, cut 10 10, send 裁剪 20, send 车缝 20, back 裁剪 20, back 车缝 20 | to cut: 20
60 ordered, send 裁剪 20, back 裁剪 20, send 车缝 20, send 裁剪 20 | to cut: 20
60 ordered, send 裁剪 20, send 车缝 20, back 裁剪 20, send 裁剪 20 | to cut: 20
60 ordered, send 裁剪 20, send 车缝 20 乙, back 裁剪 20 | to cut: 40
60 ordered, cut 20, send 裁剪 20, send 车缝 20, send 车缝 20, back 裁剪 20, send 裁剪 20, back 裁剪 20 | to cut: 20
60 ordered, cut 20 20, 车缝 a 15+5, send 车缝 22 | to cut: 20
40 ordered, cut 10 10, 车缝 a, send 整烫 10, back 整烫 8+2, 车缝 b 5+5, send 整烫 7 | ring 整烫: 8/15
40 ordered, cut 20, 车缝 a 15+5, send 裁剪 4, send 车缝 4 | to cut: 16; ring 车缝: 20/24
60 ordered, send 裁剪 7, send 车缝 7, back 裁剪 7, send 裁剪 13, send 车缝 13, back 裁剪 13 | to cut: 40
20 ordered (织片 套口), cut 10 10 | ring 织片: 0/20; to cut: 0; to send 套口: 0; open a: 织片
20 ordered (织片 套口), cut 10 10, 织片 a 9+1, 织片 b taken | ring 织片: 10/20; to send 套口: 9; open a: 套口
20 ordered (织片* 套口), cut 10 10 | ring 织片: 20/20; to send 套口: 20; open a: 套口
40 ordered (织片 套口), cut 10, send 织片 20, back 织片 20, cut 20, 织片 a | ring 织片: 30/30; to cut: 10; open b: 套口
60 ordered (织片 套口), cut 10 10, send 套口 20, send 织片 20, back 织片 20 | to cut: 40
40 ordered (织片 套口), cut 10 10, send 套口 20 | to send 织片: 20; to cut: 20; open a: 织片`
  .trim()
  .split('\n')

/**
 * What a plan goes through when its example names no processes in brackets. The first is the
 * cutting, which `entries` relies on when it puts another process in its place.
 */
const usual = ['裁剪', '车缝', '整烫']

/** Who has cut a bundle hands it in; one that was cut outside only gets its ticket here. */
function cutAndHandIn(plan: FlowPlan, nums: number[]) {
  // The ids come back in the order of the numbers, so that `nums[i]` is the size of the bundle
  // `ids[i]`.
  const ids = plan.cut(nums)
  ids.forEach((id, i) => {
    // The scan decides, not the plan's list of processes: where pieces have come back from an
    // outside cutter, or where nobody here does the cutting, the bundle is already past 裁剪, and
    // handing it in would book the same work twice.
    if (plan.scan(id).processes[0]?.name !== '裁剪') return
    plan.take(id, '裁剪')
    plan.handIn(id, nums[i] ?? 0)
  })
  return ids
}

/**
 * Turns the left half of an example into bookings. '20 ordered (裁剪 车缝), cut 5 5, 车缝 a b' makes a
 * plan of 20 with two processes, two bundles of 5 that become a and b, and then a take and a
 * hand-in for each of them. Without a factory from the caller, `flowPlan` is given none.
 */
function play(booked: string, factory?: TestFactory) {
  const [first = '', ...steps] = booked.split(', ')
  const [, ordered, names] = /^(\d+) ordered(?: \((.*)\))?$/.exec(first) ?? []
  const plan = flowPlan(names?.split(' ') ?? usual, Number(ordered), factory)
  const bundles = new Map<string, {id: number; num: number}>()
  // The cast hides a missing letter: a step that names a bundle before it is cut fails when `id`
  // is read from undefined.
  const bundle = (letter = '') => bundles.get(letter) as {id: number; num: number}
  const actions: Record<string, (words: string[]) => unknown> = {
    cut([what = '', ...others]) {
      // These four belong to `plan.other` and get no letter, so that the example can only show
      // that they leave its own plan's figures alone.
      if (what === 'another') return plan.cut([4], plan.other)
      const nums = [what, ...others].map(Number)
      // Letters go on over several cuts, as the map grows with each one: after 'cut 10' and 'cut
      // 20' the bundles are a and b. Two cuts never share a letter.
      for (const [i, id] of cutAndHandIn(plan, nums).entries())
        bundles.set(String.fromCharCode(97 + bundles.size), {id, num: nums[i] ?? 0})
    },
    // The place in '甲乙' is the number of the factory: 甲 is 0 and is meant when none is named, 乙 is
    // 1.
    send: ([name = '', num, to = '甲']) => plan.send(name, Number(num), '甲乙'.indexOf(to)),
    // '7+5' becomes [7, 5], and '9+0+1' becomes [9, 0, 1]: nothing defective, one scrapped. A
    // middle 0 has to be written, or the scrap would count as defective.
    back: ([name = '', nums = '']) => plan.back(name, nums.split('+').map(Number)),
    stock: ([num]) => plan.stockIn(Number(num)),
    switch: () => plan.allowEarly(true),
    early([num]) {
      plan.allowEarly(true)
      plan.stockIn(Number(num))
      // The permission lasts for this one entry, unless the example has 'switch on' among its
      // steps. Then it stays, as in '47 ordered, cut 47, 车缝 a, switch on, early 35'.
      if (!steps.includes('switch on')) plan.allowEarly(false)
    },
    again(letters) {
      for (const letter of letters) {
        const {id, num} = bundle(letter)
        // Only the hand-in is voided. The take before it still stands, which is why the bundle can
        // be handed in again without being taken first.
        plan.voidStep(plan.listed(id).lastStep.id)
        plan.handIn(id, num)
      }
    },
  }
  for (const step of steps) {
    const [word = '', ...rest] = step.split(' ')
    const action = actions[word]
    if (action) action(rest)
    else {
      // '4+1' gives 4 good and 1 flawed for each bundle of the step. 'cut 5 5 5 5, 车缝 a b c 4+1'
      // thus makes 12 good, and the 3 that are then sent out and come back bring the stock to the
      // 15 expected. Without a '+' the good count is 0, and the whole bundle is handed in below.
      const [good, flawed] = (rest.find(part => part.includes('+')) ?? '').split('+').map(Number)
      // Only single letters are bundles; 'taken' and '4+1' stand in the same list and are passed
      // over.
      for (const letter of rest.filter(part => /^[a-z]$/.test(part))) {
        const {id, num} = bundle(letter)
        plan.take(id, word)
        // With 'taken' the bundle stays in the worker's hands, so that an example can show work
        // that has begun and isn't done.
        if (!rest.includes('taken')) plan.handIn(id, good || num, flawed)
      }
    }
  }
  return {plan, bundle}
}

test.each(examples.map(example => example.split(' | ')))('%s: %s', (booked = '', then = '') => {
  const {plan, bundle} = play(booked)
  // Each figure is found by the words it starts with, so none of these names may be the beginning
  // of another.
  const figures: Record<string, (word: string) => unknown> = {
    'stock in': () => plan.proposed().stockInNum,
    'let in': () => {
      // Tries 50, 49 and so on down to 1, and stops at the first number that isn't refused. That
      // one is really booked, so 'let in' has to come after the figures that it would change:
      // 'stock in: 0; let in: 10' reads the proposal first.
      const most = Array.from({length: 50}, (_, i) => 50 - i).find(num => {
        try {
          return plan.stockIn(num)
        } catch {
          return false
        }
      })
      return most
    },
    'to send': name => plan.toSend(name),
    'to cut': () => plan.toCut(),
    // A bundle may be open to several processes when the books can't tell whether it was among the
    // pieces sent out; then they are all named, in the order of the scan. An empty answer reads
    // 'none'.
    open: letter =>
      plan
        .scan(bundle(letter).id)
        .processes.map(({name}: {name: string}) => name)
        .join(' or ') || 'none',
    list(letter) {
      const {produceFlag, qzCaption} = plan.listed(bundle(letter).id)
      return produceFlag === 2 ? 'done' : qzCaption.currentProcessId
    },
    // `outNum` is what the process should do and `actualNum` what it has done: after 'cut 10 10,
    // 车缝 a, 车缝 b taken' the sewing shows 10/20, as b isn't handed in.
    ring(name) {
      const {actualNum, outNum} = plan.rings().find(ring => ring.processName === name) ?? {}
      return `${actualNum}/${outNum}`
    },
  }
  // Figures are read in the order in which they are written and put together in the same form, so
  // that a failure shows all of them at once. 'to send 车缝' is found as 'to send', and what follows
  // the space, 车缝, is handed to it as the word.
  const shown = then.split('; ').map(figure => {
    const [what = ''] = figure.split(': ')
    const name = Object.keys(figures).find(name => what.startsWith(name)) ?? ''
    return `${what}: ${figures[name]?.(what.slice(name.length + 1))}`
  })
  expect(shown.join('; ')).toBe(then)
})

test('a hand-in is taken back with the wage that pays it, as long as its pieces have not gone on', () => {
  const {plan, bundle} = play('40 ordered, cut 10 10 10, 车缝 a b, send 整烫 10')
  const undo = (letter: string) => plan.voidStep(plan.listed(bundle(letter).id).lastStep.id)
  // Read before anything is undone: afterwards the last step of the bundle is another one.
  const stepOf = (letter: string) => plan.listed(bundle(letter).id).lastStep.id
  const [a, b] = [stepOf('a'), stepOf('b')]
  // The same work at the same moment: each has its own.
  plan.factory.db.run(sql`update wageLine set at = '2027-01-01 10:00:00'`)
  // Of 20 sewn pieces 10 have gone to be ironed, and any 10 will do. Taking back a leaves the 10
  // of b to cover them; taking back b as well would leave nothing, so it is refused.
  undo('a')
  expect(plan.wages().filter(({stepId}) => stepId === a || stepId === b)).toMatchObject([{stepId: b}])
  expect(() => undo('b')).toThrow('的裁片已经外发，请先作废委外加工单')
  plan.handIn(bundle('a').id, 10)
  plan.send('整烫', 10)
  for (const letter of ['a', 'b']) expect(() => undo(letter)).toThrow('已经外发')
  // Three wages for the cutting and two for the sewing: the wage of a that was taken back is gone,
  // and its second hand-in brought a new one.
  expect(plan.wages()).toHaveLength(5)
  // The third goes on in the house.
  plan.take(bundle('c').id, '车缝')
  plan.handIn(bundle('c').id, 10)
  plan.take(bundle('c').id, '整烫')
  // Now 30 are sewn, 20 of them are outside and 10 are in the ironer's hands. Without b only 20
  // would be sewn for 30 that have gone on, so the take of c protects b just as a sending does.
  expect(() => undo('b')).toThrow('已经外发')
  plan.handIn(bundle('c').id, 10)
  plan.stockIn(10)
  expect(() => undo('c')).toThrow('的成衣已经入库，请先作废生产入库单')
})

// All 8 cut pieces were sent out, so the scan offers nothing, yet it names under `possible` what
// might be next. A take without `anyway` is refused with the place where the pieces are; `anyway`
// lets the worker's hands decide.
test('who has a bundle in his hands can hand it out though the bills say that its pieces are outside', () => {
  const {plan, bundle} = play('40 ordered, cut 4 4, send 车缝 8')
  const {id} = bundle('a')
  expect(plan.scan(id)).toMatchObject({
    processes: [],
    qzCaption: {currentProcessId: '车缝'},
    possible: [{name: '车缝'}, {name: '整烫'}],
    outside: [{processName: '车缝', name: '甲', num: 8}],
  })
  expect(() => plan.take(id, '车缝')).toThrow('包1-1的裁片还在外面：甲（车缝8件）')
  plan.take(id, '车缝', {anyway: true})
  plan.handIn(id, 4)
  expect(plan.listed(id)).toMatchObject({qzCaption: {currentProcessId: '整烫'}})
  // The other has come back, and the receipt is entered in the evening: it is ironed, not sewn and paid once more.
  const other = bundle('b').id
  plan.take(other, '整烫', {anyway: true})
  plan.handIn(other, 4)
  plan.back('车缝', [8])
  // Four wages of 4 pieces each, stored as 40,000: both bundles were cut here, a was sewn here and
  // b was ironed here. The sewing of b is covered by the receipt and gives no wage.
  expect(plan.wages().map(({processId, num}) => [processId, num])).toEqual(
    ['裁剪', '裁剪', '车缝', '整烫'].map(name => [plan.idOf(name), 40_000]),
  )
})

test('of bundles that are handed out at once no more are than have their pieces here', () => {
  const {plan, bundle} = play('20 ordered, cut 5 5 5 5, send 车缝 10')
  const {factory, workerId, idOf, listed} = plan
  // One request for several bundles. It has to count them together: asked one by one, each of them
  // could still pass while 10 pieces are here.
  const take = (letters: string) =>
    factory.ask('produce-plan-takenAwayPackage', {
      jsonParam: {packageIds: [...letters].map(letter => bundle(letter).id), workerId, processId: idOf('车缝')},
    })
  // Of 20 cut pieces 10 are outside, which leaves room for two bundles of 5. The pattern runs from
  // start to end, so only the third is named. That a and b can be taken right after shows that the
  // refused request has booked nothing.
  expect(() => take('abc')).toThrow(/^包1-3的裁片还在外面：甲（车缝10件）$/)
  take('ab')
  // The others have left with what was sent out.
  expect([...'abcd'].map(letter => listed(bundle(letter).id).produceFlag)).toEqual([1, 1, 0, 0])
})

test('where a factory has cut what it sews, though pieces lay here, the house sews its own and cuts none twice', () => {
  const {plan, bundle} = play('40 ordered, cut 10 10, send 车缝 20')
  // At first the 20 that were sent count as the 20 cut here, and 40 - 20 are still to be cut.
  expect(plan.toCut()).toBe(20)
  for (const letter of ['a', 'b']) {
    plan.take(bundle(letter).id, '车缝', {anyway: true})
    plan.handIn(bundle(letter).id, 10)
  }
  // The house has now sewn its own 20, so the 20 that come back can't be the same pieces: the
  // factory must have cut them. 20 + 20 cover the order, nothing is left to cut or to sew, and all
  // 40 wait for the ironing.
  plan.back('车缝', [20])
  expect([plan.toCut(), plan.toSend('裁剪'), plan.toSend('车缝'), plan.toSend('整烫')]).toEqual([0, 0, 0, 40])
})

test('a bundle that is back before its receipt is entered goes on, also while others wait for what was done with it', () => {
  const {plan, bundle} = play('20 ordered, cut 5 5 5 5, send 车缝 10')
  const {id} = bundle('a')
  const names = (processes: {name: string}[]) => processes.map(({name}) => name).join()
  const {processes, possible, outside} = plan.scan(id)
  // With 10 of 20 pieces outside, the books take a to be one that stayed: sewing is what it is
  // offered, and ironing is only possible. So the ironing needs `anyway`, while a plain take for
  // it is refused.
  expect([names(processes), names(possible), outside]).toMatchObject(['车缝', '车缝,整烫', [{name: '甲', num: 10}]])
  expect(() => plan.take(id, '整烫')).toThrow('包1-1现在的工序是车缝')
  plan.take(id, '整烫', {anyway: true})
  plan.back('车缝', [10])
  // Ten sewn pieces are back and a accounts for 5 of them. Five more are sewn without a ticket
  // that says so, and c may be among them, so both processes stay open to it.
  expect(names(plan.scan(bundle('c').id).possible)).toBe('车缝,整烫')
})

// Bundle b is in the hands of a worker whose flag is then set to 0. The process must not turn into
// one that nobody does here, for then the 5 pieces of b would count as knitted: the ring stays at
// 5 of 10, and the later hand-in is still taken.
test('what is still to be knitted stays so when its knitter leaves', () => {
  const {plan, bundle} = play('20 ordered (织片 套口), cut 5 5, 织片 a, 织片 b taken')
  const shown = () => [plan.rings()[0], plan.toSend('套口')]
  const before = [expect.objectContaining({outNum: 10, actualNum: 5}), 5]
  expect(shown()).toEqual(before)
  plan.factory.books.setFlag('staff', plan.workerId, 0)
  expect(shown()).toEqual(before)
  plan.handIn(bundle('b').id, 5)
  expect(plan.toSend('套口')).toBe(10)
})

// Nobody here does the cutting at first, so a fresh bundle is ready to be sewn. Once a cutter is
// entered the cutting counts again, also for bundles that were cut before, and it drops out when
// he leaves. Lists and scans are asked side by side, as each has its own way to the answer.
test('lists show bundles where a scan says that they are, also once the first cutter is there, or the last has left', () => {
  const {plan, bundle} = play('20 ordered (裁剪* 车缝), cut 5 5')
  const shown = () => {
    const {id} = bundle('a')
    return [plan.listed(id).qzCaption.currentProcessId, plan.scan(id).qzCaption.currentProcessId]
  }
  const {books} = plan.factory
  expect(shown()).toEqual(['车缝', '车缝'])
  const mainBean = {name: '赵春燕', staffType: 2, processIds: String(plan.idOf('裁剪'))}
  const {id} = books.save('staff', {mainBean})
  expect(shown()).toEqual(['裁剪', '裁剪'])
  books.setFlag('staff', id, 0)
  expect(shown()).toEqual(['车缝', '车缝'])
})

test('a count that is changed changes what was cut, and a bundle of nothing is void', () => {
  const plan = flowPlan(usual, 40)
  plan.send('裁剪', 10)
  plan.back('裁剪', [10])
  // Ten only get their tickets.
  const [a = 0, b = 0] = plan.cut([10, 10])
  // A refusal comes back here as a message and isn't thrown, which is why the test below reads it
  // as text.
  const recount = (id: number, num: number) => plan.answer('produce-cropping-record-changeDetailNum', {id, num}).msg
  const booked = () =>
    plan.factory.db
      .all(sql`select step, sum(num) / 10000 num from progress where step in ('cut', 'begun') group by step`)
      .map(({num}) => num)
  // Pieces from an outside cutter stay to be cut until they have tickets. Of 40 ordered, 20 are on
  // tickets, so 20 are left. Each piece taken off a ticket is added again: 21 after b falls to 9,
  // and 30 when b is void.
  expect([booked(), plan.toCut()]).toEqual([[10, 20], 20])
  recount(b, 9)
  expect([booked(), plan.toCut()]).toEqual([[9, 19], 21])
  recount(b, 0)
  expect([booked(), plan.toCut(), plan.listed(b)]).toEqual([[0, 10], 30, undefined])
  const record = () => plan.factory.books.where('cuttingRecord', {})[0]
  expect(record()).toMatchObject({flag: 1, packageNum: 1, totalNum: 100_000})
  plan.take(a, '车缝')
  // Once a worker has the bundle, its count is no longer free. Voiding the take opens it again,
  // and with its last bundle the cutting record becomes void too.
  expect(recount(a, 0)).toContain('已经分给工人')
  plan.voidStep(plan.listed(a).lastStep.id)
  recount(a, 0)
  expect([record()?.flag, plan.toCut()]).toEqual([-1, 40])
})

test('an older data folder gets what would have been stored with its bills', () => {
  const factory = testFactory()
  const {db} = factory
  // What was taken back and entered again stands later than it was at first.
  const entered = examples.flatMap(example => (example.includes('again') ? [] : example.split(' | ').slice(0, 1)))
  for (const booked of entered) {
    const {plan} = play(booked, factory)
    // All examples are booked in the one factory, so a switch that one of them has left on would
    // change what the next is allowed.
    plan.allowEarly(false)
  }
  // All that is worked out from bills and kept beside them. Sums that have come to 0 are left out,
  // as it makes no difference whether such a row is there.
  const stored = () => ({
    steps: db.all(sql`select * from progress where step in ('begun', 'again', 'loose', 'kept', 'early') and num <> 0`),
    wages: db.all(sql`select id, stepId from wageLine`),
    bundles: db.all(sql`select id, shownProcessId, shownFlag from bundle`),
    log: db.all(sql`select id, begun, producePlanId, spec1Id, spec2Id from bundleLog where flag > 0`),
  })
  const before = stored()
  // The trigger goes first, so that the moves and the sums in `progress` can be emptied each by
  // itself. Then the links and the shown places are cleared, and `carryFlowsOver` has only the
  // bills to work from. It must arrive at the same rows, down to the step that each wage belongs
  // to.
  db.exec(`drop trigger progress_move_delete;
    delete from progress_move where step in ('begun', 'again', 'loose', 'kept', 'early');
    delete from progress where step in ('begun', 'again', 'loose', 'kept', 'early');
    update wageLine set stepId = null;
    update bundle set shownProcessId = 0, shownFlag = 0;
    update bundleLog set begun = 0, producePlanId = 0, spec1Id = 0, spec2Id = 0`)
  carryFlowsOver(db)
  expect(stored()).toEqual(before)

  // What was stored beside a bill that is void since is put right, and what was let in stays so.
  db.exec(`insert into progress_move(billId, billType, time, forBill, step, part, spec1, spec2, holder, quality, factoryId, num, at)
    select billId, billType, time, forBill, step, part, spec1, spec2, holder, quality, factoryId, 10000, at
    from progress_move where step in ('begun', 'loose')`)
  // Makes sure that the added moves can be seen in the sums. If they couldn't, the comparison
  // after `followAll` would hold without its doing anything.
  expect(stored()).not.toEqual(before)
  followAll(db)
  expect(stored()).toEqual(before)
})

const allProcesses = ['裁剪', '车缝', '整烫', '钉扣']

/**
 * One order with its pieces and a row of numbers that decide who moves next. A lot needs at most 8
 * steps, out and back for each of 4 processes, and there are at most 6 lots. So 48 steps finish
 * everything, and 120 numbers are enough.
 */
const someWork = fc.record({
  length: fc.integer({min: 2, max: 4}),
  /** By process: whether the house does it. */
  isHere: fc.array(fc.boolean(), {minLength: 4, maxLength: 4}),
  /** No worker does what is done outside, nor the cutting: whoever cuts is not paid by the piece. */
  isOnlyOutside: fc.boolean(),
  size: fc.integer({min: 1, max: 9}),
  bundles: fc.integer({min: 1, max: 5}),
  /** So many pieces a factory makes from the cloth on. It is sent the cutting as well, or only the sewing. */
  share: fc.oneof(fc.constant(0), fc.integer({min: 1, max: 30})),
  isSentCutting: fc.boolean(),
  chosen: fc.array(fc.nat(1000), {minLength: 120, maxLength: 120}),
})
type SomeWork = typeof someWork extends fc.Arbitrary<infer W> ? W : never

/** Pieces that go from hand to hand together: `num` good ones, past so many processes. */
type Lot = {num: number; done: number; place: 'here' | 'outside' | 'in hands'; ticket?: number; isShare?: boolean}

/** Real pieces on their way. Each step is booked as it happens. */
class Floor {
  readonly names: string[]
  readonly ordered: number
  /**
   * The tickets' lots come first and the factory's share last. `num` falls as flaws are found,
   * while the ticket keeps the size it was cut with.
   */
  readonly lots: Lot[]
  readonly plan: FlowPlan
  /** In all qualities. */
  finished = 0
  /**
   * One line for each step, put into the messages, so that a failing run can be followed from its
   * start.
   */
  readonly log: string[] = []
  /** Receipts that are still to be entered. */
  late?: (() => unknown)[]
  /**
   * More would hide a whole bundle: those that were found outside are on no ticket. Nor are there any where a factory makes its
   * share: what it is sent could be theirs.
   */
  private flawsLeft: number

  constructor(
    factory: TestFactory,
    private some: SomeWork,
  ) {
    const {length, isHere, isOnlyOutside, size, bundles, share} = some
    this.names = allProcesses.slice(0, length)
    // With size 6, 3 bundles and a share of 10 the order is 28. Every ordered piece is in exactly
    // one lot.
    this.ordered = size * bundles + share
    this.lots = Array.from({length: bundles}, () => ({num: size, done: 0, place: 'here'}))
    if (share) this.lots.push({num: share, done: 0, place: 'here', isShare: true})
    // With `isOnlyOutside`, the cutting and all that is done outside get the star. For three
    // processes of which the second is outside, these are '裁剪*', '车缝*' and '整烫'.
    const processes = this.names.map((name, i) => (isOnlyOutside && (!i || !isHere[i]) ? `${name}*` : name))
    // The factory is shared by all runs. Workers from the run before would still do processes that
    // nobody may do in this one, so they have to leave before the new plan is made.
    for (const {id} of factory.books.where('staff', {staffType: 2, flag: 1})) factory.books.setFlag('staff', id, 0)
    this.plan = flowPlan(processes, this.ordered, factory)
    this.flawsLeft = share ? 0 : Math.floor(size / 3)
  }

  get open() {
    return this.lots.filter(({done}) => done < this.names.length)
  }
  /**
   * `done` counts the processes that are behind a lot and is at the same time the index of the
   * next one. Past the last there is no name.
   */
  nameOf = ({done}: Lot) => this.names[done] ?? ''

  private flawsOf(lot: Lot, chance: number) {
    // Flaws turn up when the number is divisible by 3. At least one good piece stays in the lot,
    // so that it can always go on: with 3 left to find and a lot of 2, only 1 is flawed.
    const flaws = chance % 3 ? 0 : Math.min(this.flawsLeft, lot.num - 1)
    this.flawsLeft -= flaws
    return flaws
  }
  private goOn(lot: Lot, flaws: number, passed: number) {
    lot.num -= flaws
    lot.done++
    lot.place = 'here'
    // Stock takes in all qualities, so `passed` includes the flawed pieces. A worker hands in his
    // whole ticket; from outside comes what was sent there, without the flaws found earlier.
    if (lot.done === this.names.length) this.finished += passed
  }

  /** What is next for these pieces. */
  step(lot: Lot, chance: number) {
    const name = this.nameOf(lot)
    this.log.push(`${this.lots.indexOf(lot)} ${lot.place} ${name} ${lot.num}`)
    if (lot.place === 'in hands') {
      const flaws = this.flawsOf(lot, chance)
      // Good and flawed together make up the ticket, also when flaws were found before. With size
      // 9, 8 left in the lot and 1 new flaw, 7 are good and 9 - 8 + 1 = 2 are flawed.
      this.plan.handIn(lot.ticket ?? 0, lot.num - flaws, this.some.size - lot.num + flaws)
      this.goOn(lot, flaws, this.some.size)
    } else if (lot.place === 'outside') this.comeBack(lot, chance)
    else if (lot.isShare || !this.some.isHere[lot.done]) this.sendOut(lot)
    else this.handOut(lot)
  }
  private sendOut(lot: Lot) {
    // Other lots use the factory with the number of their process, 0 to 3. The share has 4 to
    // itself, so its receipts can't be set against what was sent for a bundle.
    const at = lot.isShare ? 4 : lot.done
    if (lot.isShare && !lot.done) {
      if (this.some.isSentCutting) this.plan.send('裁剪', lot.num, at)
      // Whoever makes the share from the cloth on does the cutting and the next process in one go:
      // both are sent at once, and the lot moves on to the second. That process exists, as there
      // are at least two.
      lot.done = 1
    }
    this.plan.send(this.nameOf(lot), lot.num, at)
    lot.place = 'outside'
  }
  private comeBack(lot: Lot, chance: number) {
    const at = lot.isShare ? 4 : lot.done
    if (lot.isShare && lot.done === 1 && this.some.isSentCutting) this.plan.back('裁剪', [lot.num], at)
    const flaws = lot.done ? this.flawsOf(lot, chance) : 0
    // Name and numbers are fixed before `goOn` changes the lot, for `enter` may run much later and
    // must still book what came back now.
    const [name, nums] = [this.nameOf(lot), [lot.num - flaws, flaws]]
    const enter = () => this.plan.back(name, nums, at)
    // Receipts for the cutting are never put off: the tickets that are cut right after depend on
    // them.
    if (this.late && lot.done) this.late.push(enter)
    else enter()
    // What was cut outside gets its tickets here.
    if (!lot.done) lot.ticket = this.plan.cut([lot.num])[0]
    this.goOn(lot, flaws, lot.num)
  }
  private handOut(lot: Lot) {
    // A lot that was cut outside already has its ticket. Any other gets one when it is first
    // handed out, while it still has its full size.
    lot.ticket ??= this.plan.cut([lot.num])[0]
    if (!lot.done && this.some.isOnlyOutside) return this.goOn(lot, 0, lot.num)
    // The scan is asked before the take, so that a bundle that is really here and isn't offered
    // its next process fails with the whole log. Receipts that are still missing may hide it from
    // `processes`; then it is enough that the process is possible, and the take needs `anyway`.
    expect(this.openTo(lot), this.log.join('\n')).toContain(this.nameOf(lot))
    this.plan.take(lot.ticket ?? 0, this.nameOf(lot), {anyway: !!this.late})
    lot.place = 'in hands'
  }
  openTo = (lot: Lot): string[] =>
    this.plan.scan(lot.ticket ?? 0)[this.late ? 'possible' : 'processes'].map(({name}: {name: string}) => name)

  /** What is proposed to be sent out for the next process is there, or with the cutters. */
  checkProposal({place, done}: Lot) {
    const {isHere, share} = this.some
    // The figure is only compared where these pieces wait for a process that is done outside. With
    // a share it can't be, since the factory's own pieces and those of the bundles look alike in
    // the books.
    if (place !== 'here' || !done || isHere[done] || share) return
    const isReady = (lot: Lot) =>
      lot.place === 'here' ? lot.done === done : lot.place === 'in hands' && !lot.done && done === 1
    // With two lots of 6 cut and here and a third of 6 still with the cutter, 18 are proposed:
    // what a cutter has in hand counts as good as cut.
    const num = this.lots.filter(isReady).reduce((sum, lot) => sum + lot.num, 0)
    expect(this.plan.toSend(this.names[done] ?? ''), this.log.join('\n')).toBe(num)
  }

  /** Nobody has begun with the others yet: what was cut outside has got its tickets. */
  checkToCut() {
    // The share leaves this sum as soon as it is sent, even when only its sewing is: its cutting
    // then counts as done, though no bill names it.
    const open = this.lots.filter(({done, place, ticket}) => !done && place === 'here' && !ticket)
    expect(this.plan.toCut(), this.log.join('\n')).toBe(open.reduce((sum, lot) => sum + lot.num, 0))
  }

  /** No process is paid for more pieces than there are, here and outside together. */
  checkPay(slack = 0) {
    const {planId, productId, factory, idOf} = this.plan
    for (const name of this.names) {
      // Work in the house is paid by wage lines and work outside by receipts, so only both
      // together show whether a piece is paid twice.
      const wages = factory.books.where('wageLine', {productId, processId: idOf(name), flag: 1})
      const receipts = factory.books.where('processReceiveBill', {producePlanId: planId, processId: idOf(name)})
      const paid = [...wages.map(({num}) => num), ...receipts.map(bill => bill.totalQualifiedNum)]
      const pieces = paid.reduce((sum, num) => sum + num, 0) / 10_000
      expect(pieces, `${name}\n${this.log.join('\n')}`).toBeLessThanOrEqual(this.ordered + slack)
    }
  }
}

/**
 * RUNS in the environment takes the place of the usual number in all random tests, for a longer
 * search or a quick one.
 */
const runs = (usual: number) => ({numRuns: Number(process.env.RUNS ?? usual)})

test('whoever has a bundle in his hands is not asked, and all that is finished comes into stock', () => {
  const factory = testFactory()
  fc.assert(
    fc.property(someWork, some => {
      const floor = new Floor(factory, some)
      const {plan, log} = floor
      let stocked = 0
      const stockIn = (num: number) => {
        // Compared even when nothing is to be stocked, so that a proposal that is too high shows
        // up at once and not only at the end.
        expect(plan.proposed().stockInNum, log.join('\n')).toBe(floor.finished - stocked)
        if (num) plan.stockIn(num)
        stocked += num
      }
      // Once pieces lie here, these are what is sent out for sewing: who cuts himself is sent the cutting too, or comes first.
      const first = floor.lots.find(lot => lot.isShare && !some.isSentCutting)
      if (first) floor.step(first, 1)
      for (const chance of some.chosen) {
        const {open} = floor
        if (!open.length) break
        const lot = open[chance % open.length] as Lot
        // Asked before the step, while this lot still waits: afterwards it is outside and no
        // longer part of the proposal.
        floor.checkProposal(lot)
        floor.step(lot, chance)
        floor.checkPay()
        floor.checkToCut()
        // Now and then a single piece goes into stock while others are on their way. The proposal
        // has to follow what is left, not only what was finished.
        if (chance % 7 === 0) stockIn(Math.min(1, floor.finished - stocked))
      }
      stockIn(floor.finished - stocked)
      expect(plan.proposed().stockInNum).toBe(0)
    }),
    runs(40),
  )
})

test('receipts that are entered late, in any order, keep nobody from his work, and all is right in the end', () => {
  const factory = testFactory()
  fc.assert(
    fc.property(someWork, some => {
      // There is no share here: with receipts missing, its pieces couldn't be told from those of
      // the bundles.
      const floor = new Floor(factory, {...some, share: 0})
      const {plan, log, names} = floor
      const late: (() => unknown)[] = []
      // Steps put their receipts into this same list, so it has to be in place before the first of
      // them.
      floor.late = late
      for (const chance of some.chosen) {
        const {open} = floor
        if (!open.length) break
        floor.step(open[chance % open.length] as Lot, chance)
        // Takes a receipt from somewhere in the list and enters it, which removes it, so none is
        // booked twice. With an empty list nothing is taken out and nothing is called.
        if (chance % 4 === 0) late.splice(chance % late.length, 1)[0]?.()
      }
      for (const enter of late.reverse()) enter()
      floor.checkPay()
      // All lots are through, so what is finished is proposed for stock, and there is nothing to
      // cut or to send out for a process, whatever order the receipts came in.
      const figures = [plan.proposed().stockInNum, plan.toCut(), ...names.map(plan.toSend)]
      expect(figures, log.join('\n')).toEqual([floor.finished, 0, ...names.map(() => 0)])
    }),
    runs(40),
  )
})

test('whatever tickets are scanned by mistake, no process is paid for half a bundle more than there are', () => {
  const factory = testFactory()
  fc.assert(
    fc.property(someWork, ({isHere, ...others}) => {
      // The house always cuts here, so tickets come from handing lots out and never from an
      // outside cutter's receipt.
      const some = {...others, isHere: [true, ...isHere.slice(1)]}
      const floor = new Floor(factory, some)
      const {plan, log, lots} = floor
      for (const chance of some.chosen) {
        // `lots` is the floor's own list, so a lot that is spliced out below is gone from `open`
        // as well. When none is open the index is NaN, and the run ends.
        const lot = floor.open[chance % floor.open.length]
        if (!lot) break
        const isOutside = lot.place === 'here' && (lot.isShare ? lot.done > 0 : !some.isHere[lot.done])
        // There are at most 6 lots, so numbers from 6 to 10 hit none and the work goes on as it
        // should. The mistake also needs a ticket that nobody holds and for which the scan offers
        // something.
        const mistaken = lots[chance % 11]
        const name = mistaken?.ticket && mistaken.place !== 'in hands' ? floor.openTo(mistaken)[0] : undefined
        if (mistaken && name) {
          // Its pieces are elsewhere, or another process is next: it is handed out all the same.
          log.push(`${lots.indexOf(mistaken)} by mistake ${name}`)
          plan.take(mistaken.ticket ?? 0, name)
          // Only the books move on: the lot keeps its place and its `done`, so from here they are
          // ahead of the real pieces.
          plan.handIn(mistaken.ticket ?? 0, some.size)
        }
        // What isn't proposed nobody sends out, and who finds his bundle done asks why.
        else if (isOutside && plan.toSend(floor.nameOf(lot)) < lot.num) lots.splice(lots.indexOf(lot), 1)
        else if (lot.place === 'here' && !isOutside && lot.ticket && !floor.openTo(lot).includes(floor.nameOf(lot)))
          lots.splice(lots.indexOf(lot), 1)
        else floor.step(lot, 1)
        // With 28 ordered in bundles of 6, up to 31 may be paid. A whole bundle paid twice would
        // make 34 and fail.
        floor.checkPay(some.size / 2)
      }
    }),
    runs(40),
  )
})

/**
 * 'send' and 'receive' stand twice, so that each is drawn in 2 of 9 entries and bills meet bundles
 * often enough.
 */
const someEntry = fc.record({
  does: fc.constantFrom('send', 'send', 'receive', 'receive', 'cut', 'take', 'hand in', 'order', 'stock'),
  process: fc.constantFrom(...usual),
  num: fc.integer({min: 1, max: 9}),
  chosen: fc.nat(20),
})
type SomeEntry = typeof someEntry extends fc.Arbitrary<infer E> ? E : never

/** A plan on which all of this is entered; `refused` is what wasn't taken. */
function entries(factory: TestFactory, cutting: string) {
  const {ask, books, db} = factory
  const plan = flowPlan([cutting, ...usual.slice(1)], 20, factory)
  const {planId, cell} = plan
  const bundles: number[] = []
  const line = (num: number) => [{...cell, num}]
  /** Answers how it is taken back, and how another number is put in its place. */
  function enter({does, num, chosen, ...entry}: SomeEntry, isSlip = false) {
    // Entries name the cutting 裁剪; on a plan that begins with 织片 they mean that, so the same list
    // of entries fits both.
    const process = entry.process === usual[0] ? cutting : entry.process
    const bundleId = bundles[chosen % bundles.length] ?? 0
    const undoStep = () => plan.voidStep(plan.listed(bundleId).lastStep.id)
    const billed = (
      kind: 'processOutBill' | 'processReceiveBill' | 'planRecord',
      id: number,
      linesOf: (num: number) => object[] = line,
    ) => ({
      undo: () => books.setFlag(kind, id, -1),
      // The version is read when the bill is corrected, not when it is entered, since other
      // entries may lie between the two.
      correct: (num: number) =>
        books.save(kind, {mainBean: {id, ver: books.find(kind, id).ver}, details: linesOf(num)} as never, {
          keepsAll: true,
        }),
    })
    const flaws = chosen % 3
    // The number and its flaws become lines of quality 1 and 2, and a 0 gets no line: 5 with 2
    // flaws makes two lines, 5 with none makes one. A correction changes the good ones and keeps
    // the flaws.
    const byQuality = (num: number) => [num, flaws].flatMap((num, i) => (num ? {...cell, num, qualityFlag: i + 1} : []))
    const actions = {
      send: () => billed('processOutBill', plan.send(process, num, chosen % 2)),
      receive: () => billed('processReceiveBill', plan.back(process, [num, flaws], chosen % 2), byQuality),
      order: () => billed('planRecord', books.save('planRecord', {mainBean: {planId}, details: line(num)}).id),
      stock() {
        const id = plan.stockIn(num)
        return {undo: () => books.setFlag('planStockIn', id, -1)}
      },
      cut() {
        const [id = 0] = plan.cut([num])
        // Later entries choose a bundle by its place in this list. The bundle of a slip stays out
        // of it, or the same entry would mean different bundles on the two plans that are
        // compared.
        if (!isSlip) bundles.push(id)
        return {
          undo: () => books.setFlag('cuttingRecord', books.find('bundle', id).recordId, -1),
          correct: (num: number) => ask('produce-cropping-record-changeDetailNum', {id, num}),
        }
      },
      take() {
        plan.take(bundleId, process, {anyway: true})
        return {undo: undoStep}
      },
      'hand in'() {
        const all = books.find('bundle', bundleId).num / 10_000
        // An odd number makes one piece flawed; good and flawed together are always the whole
        // bundle.
        plan.handIn(bundleId, all - (chosen % 2), chosen % 2)
        return {undo: undoStep}
      },
    }
    return actions[does]() as {undo: () => void; correct?: (num: number) => void}
  }
  // Bundles are told apart by their place in the list and not by their ids, which differ between
  // the two plans.
  const shown = () => ({
    flow: JSON.parse(JSON.stringify(cellFlow(db, planId, cell))),
    stored: db.all(sql`select step, part, holder, num from progress
      where forBill = ${planId} and step in ('begun', 'again', 'loose', 'kept') and num <> 0 order by 1, 2, 3`),
    bundles: bundles.map(id => {
      const {shownProcessId, shownFlag} = books.find('bundle', id)
      return [shownProcessId, shownFlag]
    }),
  })
  return {enter, shown}
}

test('what was taken back has never been, and what was put right was right at once', () => {
  const factory = testFactory()
  const day = fc.record({
    work: fc.array(someEntry, {minLength: 6, maxLength: 16, size: 'max'}),
    slip: someEntry,
    at: fc.nat(15),
    until: fc.nat(15),
    cutting: fc.constantFrom('裁剪', '织片'),
    /** In place of which there was a slip. */
    meant: fc.option(fc.integer({min: 1, max: 9})),
  })
  let compared = 0
  fc.assert(
    fc.property(day, ({work, slip, at, until, cutting, meant}) => {
      // A refusal becomes undefined. Whatever is accepted must therefore answer something, which
      // is why the undoing below ends in `?? true`.
      const attempt = <T>(work: () => T) => {
        try {
          return work()
        } catch {
          return // refused
        }
      }
      // With 12 entries, `at` 4 and `until` 5, there are 4 before the slip, 5 between it and its
      // repair, and 3 after. Where the numbers reach past the end, the later parts are empty.
      const [first, rest, last] = [work.slice(0, at), work.slice(at, at + until), work.slice(at + until)]
      const [one, other] = [entries(factory, cutting), entries(factory, cutting)]
      const log = [first, '*', rest, '*', last].map(part => JSON.stringify(part)).join('\n')
      const enterAll = ({enter}: typeof one, some: SomeEntry[]) => some.map(entry => !!attempt(() => enter(entry)))
      const taken = enterAll(one, first)
      const wrong = attempt(() => one.enter(slip, true))
      taken.push(...enterAll(one, rest))
      // Takes, hand-ins and stock have no `correct`, and `meant` may be null. In these cases the
      // slip is taken back as a whole.
      const isCorrected = meant && wrong?.correct
      const isRight = wrong && attempt(() => (isCorrected ? wrong.correct?.(meant) : wrong.undo()) ?? true)
      taken.push(...enterAll(one, last))

      const same = enterAll(other, first)
      // On the second plan the right number stands where the slip stood on the first, or nothing
      // does if the slip was undone.
      const atOnce = !isCorrected || attempt(() => other.enter({...slip, num: meant}, true))
      same.push(...enterAll(other, [...rest, ...last]))
      // Who is refused because of the slip, or can't take it back, tells nothing.
      if (!isRight || !atOnce || taken.join() !== same.join()) return
      compared++
      expect(one.shown(), `${JSON.stringify([slip, meant])}\n${log}`).toEqual(other.shown())
    }),
    runs(150),
  )
  // Most reasons for a refusal end a run without a comparison. This keeps the test from passing
  // when hardly any run gets that far.
  expect(compared).toBeGreaterThan(20)
})

const someSlip = fc.record({
  does: fc.constantFrom(
    'send',
    'send',
    'receive',
    'cut',
    'take',
    'take',
    'hand in',
    'undo',
    'recount',
    'stock',
    'early',
    'void',
  ),
  process: fc.constantFrom(...usual),
  num: fc.integer({min: 1, max: 9}),
  chosen: fc.nat(50),
})

test('whatever is entered and taken back, no figure falls below 0, and lists show bundles where they are', () => {
  const factory = testFactory()
  const {ask, books, db} = factory
  fc.assert(
    fc.property(fc.array(someSlip, {minLength: 30, maxLength: 50, size: 'max'}), steps => {
      const plan = flowPlan(usual, 20, factory)
      const {planId: producePlanId} = plan
      const log: string[] = []
      for (const {does, process, num, chosen} of steps) {
        // Read anew before each entry, as cutting adds bundles and a recount to 0 makes them void.
        const bundles = books.where('bundle', {producePlanId, flag: 1})
        const {id = 0, num: all = 0} = bundles[chosen % bundles.length] ?? {}
        const actions: Record<typeof does, () => unknown> = {
          send: () => plan.send(process, num),
          receive: () => plan.back(process, [num, chosen % 2, chosen % 3]),
          cut: () => plan.cut([num, num]),
          take: () => plan.take(id, process, {anyway: chosen % 2}),
          'hand in': () => plan.handIn(id, all / 10_000 - (chosen % 2), chosen % 2),
          undo: () => plan.voidStep(plan.listed(id).lastStep.id),
          // From 0 to 8, so that now and then a bundle becomes void by its count.
          recount: () => ask('produce-cropping-record-changeDetailNum', {id, num: num - 1}),
          stock: () => plan.stockIn(num, (chosen % 3) + 1),
          early: () => plan.allowEarly(chosen % 2 === 0),
          void() {
            const kinds = ['processOutBill', 'processReceiveBill', 'planStockIn'] as const
            const bills = kinds.flatMap(kind =>
              books.where(kind, {producePlanId, flag: 1}).map(bill => ({kind, id: bill.id})),
            )
            const bill = bills[chosen % bills.length]
            if (bill) books.setFlag(bill.kind, bill.id, -1)
          },
        }
        try {
          actions[does]()
          log.push(`${does} ${process} ${num} ${chosen}`)
        } catch {
          // The log and the checks below are for what was accepted, so a failing run lists just
          // the entries that led there.
          continue // refused
        }
        const {room, toCut, proposed, works} = cellFlow(db, producePlanId, plan.cell)
        const ofWorks = works.flatMap(({into, toSend}) => [into, toSend])
        const figures = [room, toCut, ...Object.values(proposed.done), ...Object.values(proposed.free), ...ofWorks]
        // The smallest of all figures is enough. One that isn't a number makes the minimum NaN,
        // and that fails too.
        expect(Math.min(...figures), log.join('\n')).toBeGreaterThanOrEqual(0)
        const shown = () =>
          books.where('bundle', {producePlanId}).map(bundle => [bundle.shownProcessId, bundle.shownFlag])
        const before = shown()
        // Works out the shown places afresh. They must be the same as before, which proves that
        // the entry itself had already stored them right.
        showBundles(db, producePlanId)
        expect(shown(), log.join('\n')).toEqual(before)
      }
    }),
    runs(20),
  )
})
