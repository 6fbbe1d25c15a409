import fc from 'fast-check'
import {expect, test} from 'vitest'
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
10 ordered, send 裁剪 10, back 裁剪 9+0+1 | to cut: 9; to send 车缝: 9
10 ordered, send 裁剪 10, back 裁剪 11, cut 11 | to cut: 0; open a: 车缝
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
40 ordered, send 车缝 15 | to send 车缝: 25; to cut: 25`
  .trim()
  .split('\n')

const usual = ['裁剪', '车缝', '整烫']

/** Who has cut a bundle hands it in; one that was cut outside only gets its ticket here. */
function cutAndHandIn(plan: FlowPlan, nums: number[]) {
  const ids = plan.cut(nums)
  ids.forEach((id, i) => {
    if (plan.scan(id).processes[0]?.name !== '裁剪') return
    plan.take(id, '裁剪')
    plan.handIn(id, nums[i] ?? 0)
  })
  return ids
}

function play(booked: string) {
  const [first = '', ...steps] = booked.split(', ')
  const [, ordered, names] = /^(\d+) ordered(?: \((.*)\))?$/.exec(first) ?? []
  const plan = flowPlan(names?.split(' ') ?? usual, Number(ordered))
  const bundles = new Map<string, {id: number; num: number}>()
  const bundle = (letter = '') => bundles.get(letter) as {id: number; num: number}
  const actions: Record<string, (words: string[]) => unknown> = {
    cut([what = '', ...others]) {
      if (what === 'another') return plan.cut([4], plan.other)
      const nums = [what, ...others].map(Number)
      for (const [i, id] of cutAndHandIn(plan, nums).entries())
        bundles.set(String.fromCharCode(97 + bundles.size), {id, num: nums[i] ?? 0})
    },
    send: ([name = '', num]) => plan.send(name, Number(num)),
    back: ([name = '', nums = '']) => plan.back(name, nums.split('+').map(Number)),
    stock: ([num]) => plan.stockIn(Number(num)),
    switch: () => plan.allowEarly(true),
    early([num]) {
      plan.allowEarly(true)
      plan.stockIn(Number(num))
      if (!steps.includes('switch on')) plan.allowEarly(false)
    },
    again(letters) {
      for (const letter of letters) {
        const {id, num} = bundle(letter)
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
      const [good, flawed] = (rest.find(part => part.includes('+')) ?? '').split('+').map(Number)
      for (const letter of rest.filter(part => /^[a-z]$/.test(part))) {
        const {id, num} = bundle(letter)
        plan.take(id, word)
        if (!rest.includes('taken')) plan.handIn(id, good || num, flawed)
      }
    }
  }
  return {plan, bundle}
}

test.each(examples.map(example => example.split(' | ')))('%s: %s', (booked = '', then = '') => {
  const {plan, bundle} = play(booked)
  const figures: Record<string, (word: string) => unknown> = {
    'stock in': () => plan.proposed().stockInNum,
    'let in': () => {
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
    open: letter =>
      plan
        .scan(bundle(letter).id)
        .processes.map(({name}: {name: string}) => name)
        .join(' or ') || 'none',
    list(letter) {
      const {produceFlag, qzCaption} = plan.listed(bundle(letter).id)
      return produceFlag === 2 ? 'done' : qzCaption.currentProcessId
    },
    ring(name) {
      const {actualNum, outNum} = plan.rings().find(ring => ring.processName === name) ?? {}
      return `${actualNum}/${outNum}`
    },
  }
  const shown = then.split('; ').map(figure => {
    const [what = ''] = figure.split(': ')
    const name = Object.keys(figures).find(name => what.startsWith(name)) ?? ''
    return `${what}: ${figures[name]?.(what.slice(name.length + 1))}`
  })
  expect(shown.join('; ')).toBe(then)
})

/** Pieces that go from hand to hand together, with or without a ticket. */
type Lot = {
  num: number
  /** How many processes are behind it. */
  done: number
  place: 'here' | 'outside' | 'at work'
  /** Its ticket. */
  id?: number
  /** At which factory it is made, from the cloth on. */
  madeBy?: number
}

const someWork = fc.record({
  isHere: fc.array(fc.boolean(), {minLength: 4, maxLength: 4}),
  length: fc.integer({min: 2, max: 4}),
  size: fc.integer({min: 1, max: 9}),
  lots: fc.integer({min: 1, max: 5}),
  /** So many pieces are cut and sewn by a factory, which is sent the cutting too or not. */
  share: fc.oneof(fc.constant(0), fc.integer({min: 1, max: 30})),
  isCutToo: fc.boolean(),
  chosen: fc.array(fc.nat(1000), {minLength: 120, maxLength: 120}),
})
type SomeWork = typeof someWork extends fc.Arbitrary<infer W> ? W : never

function work(factory: TestFactory, {isHere, length, size, lots: count, share, isCutToo, chosen}: SomeWork) {
  const names = ['裁剪', '车缝', '整烫', '钉扣'].slice(0, length)
  const plan = flowPlan(names, size * count + share, factory)
  const lots: Lot[] = Array.from({length: count}, () => ({num: size, done: 0, place: 'here'}))
  if (share) lots.push({num: share, done: 0, place: 'here', madeBy: 1})
  let finished = 0
  let stocked = 0
  const paid = (name: string) => {
    const wages = plan.factory.books.where('wageLine', {productId: plan.productId, processId: plan.idOf(name), flag: 1})
    const received = plan.factory.books.where('processReceiveBill', {
      producePlanId: plan.planId,
      processId: plan.idOf(name),
    })
    return (
      [...wages.map(({num}) => num), ...received.map(({totalQualifiedNum}) => totalQualifiedNum)].reduce(
        (a, b) => a + b,
        0,
      ) / 10_000
    )
  }
  const next = (lot: Lot) => {
    lot.done++
    lot.place = 'here'
    if (lot.done === length) finished += lot.num
  }
  const log: string[] = []
  const act = (lot: Lot) => {
    const name = names[lot.done] ?? ''
    log.push(`${lots.indexOf(lot)} ${lot.place} ${name} ${lot.num}`)
    if (lot.madeBy) {
      const at = lot.madeBy
      if (lot.place === 'here') {
        if (!lot.done && isCutToo) plan.send('裁剪', lot.num, at)
        if (!lot.done) lot.done = 1
        plan.send(names[lot.done] ?? '', lot.num, at)
        lot.place = 'outside'
      } else {
        if (lot.done === 1 && isCutToo) plan.back('裁剪', [lot.num], at)
        plan.back(name, [lot.num], at)
        next(lot)
      }
      return
    }
    if (lot.place === 'outside') {
      plan.back(name, [lot.num])
      if (!lot.done) lot.id = plan.cut([lot.num])[0]
      return next(lot)
    }
    if (lot.place === 'at work') {
      plan.handIn(lot.id ?? 0, lot.num)
      return next(lot)
    }
    if (!isHere[lot.done]) {
      plan.send(name, lot.num)
      lot.place = 'outside'
      return
    }
    lot.id ??= plan.cut([lot.num])[0]
    const open = plan.scan(lot.id ?? 0).processes.map((process: {name: string}) => process.name)
    expect(open, log.join('\n')).toContain(name)
    plan.take(lot.id ?? 0, name)
    lot.place = 'at work'
  }
  // Once pieces lie here, they are what is sent out for sewing: who cuts himself is sent the cutting too, or comes first.
  if (share && !isCutToo) act(lots.at(-1) as Lot)
  for (const number of chosen) {
    const open = lots.filter(({done}) => done < length)
    if (!open.length) break
    act(open[number % open.length] as Lot)
    for (const name of names) expect(paid(name), log.join('\n')).toBeLessThanOrEqual(size * count + share)
    if (number % 7 || finished === stocked) continue
    expect(plan.proposed().stockInNum, log.join('\n')).toBe(finished - stocked)
    plan.stockIn(1)
    stocked++
  }
  expect(plan.proposed().stockInNum, log.join('\n')).toBe(finished - stocked)
  if (finished > stocked) plan.stockIn(finished - stocked)
}

test('whoever has a bundle in his hands is not asked, nobody is paid for pieces that don’t exist, and all come into stock', () => {
  const factory = testFactory()
  fc.assert(
    fc.property(someWork, some => work(factory, some)),
    {numRuns: Number(process.env.RUNS ?? 50)},
  )
})
