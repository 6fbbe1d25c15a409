/*
 * Plays random sequences of bills against a fresh factory and a model beside it, and expects the
 * server to accept just what the model accepts. A step is drawn as plain data, `perform` turns it
 * into a request, works out beforehand whether it must succeed, sends it and moves the model on
 * only after success. The outcomes are counted in `met`, which outlives the single runs. The later
 * test on roads taken reads those counts, so it has to come after the sequences.
 */
import fc from 'fast-check'
import {afterAll, beforeAll, expect, test, vi} from 'vitest'
import {allTables} from '../../server/store/tables'
import {groups, type KindName, kinds, worldOf} from './bills'
import {type Ask, checkSums, failingDisk, type TestFactory, testFactory} from './factory'
import {checkSavedAgain, checkVoids} from './life'
import {type Bill, kindOf, Model} from './model'
import {checkPlanNumbers} from './planNumbers'
import {checkWork} from './work'

/**
 * `make` stands twice among the four, so an editable kind is made in about half of its steps; one
 * that is not gets `make` in place of `edit`, three in four. Only 0 out of 0 to 4 makes a step
 * stale.
 */
const stepOf = (kind: KindName) =>
  fc.record({
    kind: fc.constant(kind),
    does: fc.constantFrom('make', 'make', kindOf(kind).isEditable ? 'edit' : 'make', 'remove'),
    content: kindOf(kind).content,
    chosen: fc.nat(20),
    /** The answer is lost, so that the same is sent again. */
    isLost: fc.boolean(),
    /** Somebody else was faster. */
    isStale: fc.nat(4).map(chance => !chance),
    /** The write at which the disk fails, if any. */
    failsAt: fc.option(fc.nat(30), {nil: undefined, freq: 3}),
  })
type Step = ReturnType<typeof stepOf> extends fc.Arbitrary<infer S> ? S : never

// Failures are injected: their reports would only fill the screen.
beforeAll(() => void vi.spyOn(console, 'error').mockImplementation(() => {}))
afterAll(() => void vi.restoreAllMocks())

/**
 * How often each outcome came, under keys such as `<kind> edit: stale`.
 */
const met = new Map<string, number>()

/** Random sequences of these kinds, each held against the model after every step. */
function play(names: KindName[], numRuns: number) {
  const step = fc.oneof(...names.map(stepOf))
  fc.assert(
    fc.property(fc.array(step, {minLength: 40, maxLength: 80, size: 'max'}), sequence => {
      const factory = testFactory()
      const model = new Model(worldOf(factory), factory.db)
      const ask = failingDisk(factory)
      for (const step of sequence) {
        const outcome = `${step.kind} ${step.does}: ${perform(step, model, factory, ask)}`
        met.set(outcome, (met.get(outcome) ?? 0) + 1)
        model.check()
      }
      checkWork(factory, model.bills, model.world)
      checkSums(factory.db)
      checkVoids(factory)
      checkSavedAgain(factory)
      // The first plans have had time to get bills of their own.
      for (const plan of factory.books.where('producePlan', {}).slice(0, 2)) checkPlanNumbers(factory, plan.id)
      factory.db.close()
    }),
    // What has failed is made smaller again and again, until the memory is full, if nobody ends it.
    {numRuns, interruptAfterTimeLimit: 120_000},
  )
}

test.each(Object.entries(groups))('any sequence of new, edited and void bills keeps the books: %s', (_group, names) =>
  play(names, 20),
)

test('in these each kind was made and each road taken, so none of the checks was idle', () => {
  const isMade = (kind: string) => met.has(`${kind} make: done`) || met.has(`${kind} make: repeated`)
  for (const kind of Object.keys(kinds) as KindName[]) {
    // Chance may have passed it over: it is played until it comes, which for some is once in forty times.
    const group = Object.values(groups).findLast(names => names.includes(kind)) ?? [kind]
    // Odd rounds name the kind a second time, which raises its share: in a group of three from 1/3
    // to 2/4.
    for (let i = 0; i < 500 && !isMade(kind); i++) play(i % 2 ? [...group, kind] : group, 1)
    expect([kind, isMade(kind)]).toEqual([kind, true])
  }
  // Joined into one text, so an outcome counts whichever kind it came from.
  const outcomes = [...met.keys()].join()
  for (const outcome of [
    'edit: done',
    'edit: stale',
    'remove: done',
    'remove: refused',
    'make: failed',
    'make: refused',
  ])
    expect(outcomes).toContain(outcome)
})

test('whatever books something is among these kinds', () => {
  // A kind may be kept in a table of another name, so the table goes before the name.
  const played = new Set(Object.entries(kinds).map(([name, kind]) => (kind as {table?: string}).table ?? name))
  const books = allTables().filter(({kind}) => kind.bill && kind.rules.post)
  expect(books.filter(({table}) => !played.has(table)).map(({table}) => table)).toEqual([])
})

function perform(step: Step, model: Model, factory: TestFactory, ask: Ask): string {
  const {kind, does, chosen, failsAt} = step
  const {on = {}, save, edit = save, keeps = [], remove, request, makes} = kindOf(kind)
  // Wraps any number round the bills there are: of 3 bills, place 7 takes the second. With none,
  // `7 % 0` is NaN and the result undefined. Void bills can be picked too, which gives refusals to
  // test.
  const pick = (kind: string, place: number) => {
    const bills = model.bills.filter(bill => bill.kind === kind)
    return bills[place % bills.length]
  }
  const verOf = ({kind, id}: Bill) => model.rowOf(kind, id).ver
  const old = does === 'make' ? undefined : pick(kind, chosen)
  if (does !== 'make' && !old) return 'nothing'

  if (does === 'remove' && old) {
    const gone = model.goesWith(old) ?? []
    // Copies, so that a refused or failed removal leaves the model's bills as they were.
    const without = model.bills.map(bill => (gone.includes(bill) ? {...bill, isVoid: true} : bill))
    const isRight = gone.length > 0 && model.allows(without)
    const answer = ask(remove, {id: old.id}, failsAt)
    // The model stays unchanged here, so the check after the step also shows whether a failed
    // write left anything behind.
    if (!answer) return 'failed'
    // The message stands on both sides: it never decides, but is seen when the codes differ.
    expect([kind, does, answer.msg, answer.code === 0]).toEqual([kind, does, answer.msg, isRight])
    if (isRight) model.bills = without
    return isRight ? 'done' : 'refused'
  }

  const {near, nearOld} = kindOf(kind)
  const fitting = old ? nearOld?.(step.content, old) : near?.(step.content, model.bills)
  const content = {...(fitting ?? step.content)}
  for (const field of keeps) if (old) content[field] = old.content[field]
  for (const [field, other] of Object.entries(on)) {
    // An edit stays with the bill it already refers to; for a new one the drawn number is a place
    // among the bills.
    const earlier = old ? old.content[field] : pick(other as string, content[field])
    if (!earlier) return 'nothing'
    content[field] = {...earlier, ver: verOf(earlier)}
  }
  const bill: Bill = {kind, id: old?.id ?? 0, content, isVoid: false}
  const rests = model.refs(bill).every(([, {id}]) => model.bills.some(other => other.id === id && !other.isVoid))
  const next = old
    ? model.withCounts(
        model.bills.map(other => (other === old ? bill : other)),
        old,
        bill,
      )
    : [...model.bills, bill]
  // A new bill is always free; an edit is not if its bill is void, its version outdated or the
  // bill in use.
  const isFree = !old || !(old.isVoid || step.isStale || model.isUsed(old, content))
  const isRight = rests && isFree && model.fits(bill, old) && model.allows(next)

  // With the row at version 3, a stale edit sends 2.
  const head = old ? {id: old.id, ver: verOf(old) - (step.isStale ? 1 : 0)} : {}
  const jsonParam = request(content, model.world, head)
  const hashKey = `key${model.keys++}`
  const answer = ask(old ? edit : save, {jsonParam, hashKey}, failsAt)
  if (!answer) return 'failed'
  expect([kind, does, answer.msg, answer.code === 0]).toEqual([kind, does, answer.msg, isRight])
  if (!isRight) return answer.msgId === 'stale' ? 'stale' : 'refused'
  // The same `hashKey` goes out again and must bring the first answer, not a second bill.
  if (step.isLost) expect(ask(old ? edit : save, {jsonParam, hashKey})?.data).toEqual(answer.data)
  // A new bill sits in `next` as this very object, with id 0 until now. `makes` needs the real id,
  // so it comes after.
  bill.id = answer.data.id
  const made = makes?.(bill, factory, model.world) ?? []
  model.bills = [...next, ...made.map(more => ({...more, kind: more.kind as KindName, isVoid: false}))]
  return step.isLost ? 'repeated' : 'done'
}
