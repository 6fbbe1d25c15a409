/*
 * Plays random rounds of sending bundles out and taking them back, and checks that scanning a card
 * tells the number of pieces a model in memory expects. The model is one `Card` for each bundle: a
 * pass of the loop either sends a whole group outside, which must come first, or receives up to
 * three of that group and moves them on. Receipts are sometimes corrected downwards afterwards.
 */
import fc from 'fast-check'
import {expect, test} from 'vitest'
import type {Row} from '../../server/store/db'
import {testFactory} from './factory'
import {flowPlan} from './flowPlan'

const names = ['车缝', '整烫', '包装']

const someCards = fc.record({
  size: fc.integer({min: 3, max: 9}),
  count: fc.integer({min: 2, max: 5}),
  chosen: fc.array(fc.nat(1000), {minLength: 60, maxLength: 60}),
})

type Card = {id: number; num: number; done: number; isOutside: boolean}

test('distribution cards bring what is good in them, whatever was corrected since in their receipts', () => {
  const factory = testFactory()
  const {ask, books} = factory
  const play = ({size, count, chosen}: typeof someCards extends fc.Arbitrary<infer C> ? C : never) => {
    const {planId: producePlanId, cell, factories, idOf, send} = flowPlan(names, size * count, factory)
    const bundles = Array.from({length: count}, () => ({...cell, num: size}))
    const {id} = books.save('disCard', {mainBean: {producePlanId}, cards: bundles})
    const cards = books.lines('disCard', 'cards', id).map(({id}): Card => ({id, num: size, done: 0, isOutside: false}))
    const log: string[] = []
    // The position gives the `qualityFlag` and a zero makes no line: `linesOf(5, 0)` is one line
    // with flag 1, `linesOf(4, 1)` two, with flags 1 and 2.
    const linesOf = (...nums: number[]) => nums.flatMap((num, i) => (num ? {...cell, num, qualityFlag: i + 1} : []))
    const save = (mainBean: Row, details: Row[]): number =>
      ask('process-receive-bill-saveFull', {jsonParam: {mainBean, details}}).id
    const correct = (id: number, ...nums: number[]) =>
      save(ask('process-receive-bill-getFull', {id}).mainBean, linesOf(...nums))

    for (const chance of chosen) {
      const open = cards.filter(card => card.done < names.length)
      const card = open[chance % open.length]
      if (!card) break
      const name = names[card.done] ?? ''
      // A bill covers one process, so a card goes only with others at the same step and on the
      // same side.
      const together = open.filter(({done, isOutside}) => done === card.done && isOutside === card.isOutside)
      if (!card.isOutside) {
        send(
          name,
          together.reduce((sum, {num}) => sum + num, 0),
        )
        for (const other of together) other.isOutside = true
        continue
      }
      const rows = together.slice(0, (chance % 3) + 1)
      log.push(`${name} ${rows.map(({id, num}) => `${id}: ${num}`)}`)
      const scanned = rows.map(({id}) => ask('produce-dis-card-parseShortLink', {shortLink: `FFK${id}`}).num)
      expect(scanned, log.join('\n')).toEqual(rows.map(({num}) => num))
      const flawed = chance % 4 ? 0 : 1
      const all = scanned.reduce((sum, num) => sum + num, 0)
      const work = {producePlanId, processId: idOf(name), processVuzavadId: factories[0], price: 1}
      const scan = {cards: rows.map(({id}) => id).join(), ...(flawed && {cardFlaws: {[rows.at(-1)?.id ?? 0]: 1}})}
      const billId = save({...work, ...scan}, linesOf(all - flawed, flawed))
      const [first] = rows
      if (chance % 5 === 0 && rows.length > 1 && first) {
        log.push(`${first.id} was not there`)
        correct(billId, all - flawed - first.num, flawed)
        // The card that was taken off the receipt must not move on: it stays outside in the model
        // and can turn up in a later pass.
        rows.shift()
      } else if (chance % 5 === 1 && all - flawed > 1) {
        log.push('a piece was not there')
        correct(billId, all - flawed - 1, flawed)
      }
      for (const row of rows) Object.assign(row, {done: row.done + 1, isOutside: false})
      // The flaw was put on the last card, and `shift` takes from the front, so this is still that
      // card.
      const last = rows.at(-1)
      if (last) last.num -= flawed
    }
  }
  fc.assert(fc.property(someCards, play), {numRuns: Number(process.env.RUNS ?? 30)})
})
