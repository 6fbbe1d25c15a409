/*
 * Plays random days in a workshop and checks that the server's figures for a plan match a simple
 * model of real pieces. A stream of numbers from fast-check picks the actions; each one moves
 * Piece objects at once and queues an Entry that tells the plan the same thing. Entries may wait
 * or be refused, so the two sides can differ for a while. That is why work, enterAll and check run
 * in this order: only when nothing is left open can the counted pieces be compared with what the
 * plan shows.
 */
import fc from 'fast-check'
import {expect, test} from 'vitest'
import {type TestFactory, testFactory} from './factory'
import {type FlowPlan, flowPlan} from './flowPlan'

type Entry = {name: string; run: () => unknown; needs: Entry[]; isIn?: boolean}
/** With a ticket. Whoever hands it in counts its flawed pieces, too. */
type Bundle = {id: number; size: number; pieces: Piece[]; steps: Entry[]}
type Piece = {
  /** It is through so many processes, and was in these. */
  done: number
  /**
   * A set, so that a piece which goes out again to be mended counts only once among those that
   * entered the process.
   */
  was: Set<number>
  /** In the house, in a worker's hands, or at a factory. */
  place: 'here' | 'in hands' | number
  isFlawed?: boolean
  isScrap?: boolean
  /**
   * Flawed pieces get this too when they leave the last process, as the number proposed for
   * stocking in counts them.
   */
  isFinished?: boolean
  isStocked?: boolean
  /** Whoever cuts it also sews it. */
  isKept?: boolean
  bundle?: Bundle
}

type Kind = {
  cutting: string
  /** Entries wait, and come in another order. */
  isLate?: boolean
  /** Pieces become flawed, and are mended. */
  hasFlaws?: boolean
  /** Bills that nothing belongs to, until they are made void. */
  hasSlips?: boolean
}

/** The factories by what they do; the last two cut and sew, and only one of them is sent the cutting. */
const [cutter, , , , both] = [0, 1, 2, 3, 4]
/**
 * Its pieces begin with process 0 already behind them, so they count as cut although no cutting
 * was ever entered for them.
 */
const ownCutter = 3

/**
 * Real pieces in a workshop, and what people enter of them. Left out is what no sum can tell: whether tickets are for pieces
 * that came back or for new ones, while both could be meant; and whether those are mended that are as many as wait.
 */
class Workshop {
  readonly log: string[] = []
  private readonly pieces: Piece[] = []
  private readonly open: Entry[] = []
  private readonly plan: FlowPlan
  private readonly names: string[]
  private readonly ordered: number
  /** By process: whether workers do it, and whether it is sent out. */
  private readonly isHere: boolean[]
  private readonly isOutside: boolean[]
  private lastOfCutting: Entry[] = []
  private isCut = false

  constructor(
    factory: TestFactory,
    private readonly kind: Kind,
    private readonly chosen: Iterator<number>,
  ) {
    this.names = [kind.cutting, '车缝', '整烫', '钉扣'].slice(0, 2 + this.below(3))
    this.isHere = this.names.map((_, i) => (!i && kind.cutting === '织片') || this.below(5) < 3)
    // A process that is not done here must be sent out, or pieces would get stuck before it.
    this.isOutside = this.isHere.map(isHere => !isHere || this.below(2) > 0)
    this.ordered = 10 + this.below(60)
    // All runs share one factory, so staff of this type left active by the run before are switched
    // off before the new plan is made.
    for (const {id} of factory.books.where('staff', {staffType: 2, flag: 1})) factory.books.setFlag('staff', id, 0)
    const processes = this.names.map((name, i) => (this.isHere[i] ? name : `${name}*`))
    this.plan = flowPlan(processes, this.ordered, factory)
    this.log.push(`${this.ordered} ordered (${processes.join(' ')})`)
  }

  /**
   * All chance comes from here, so the same stream replays the same days. With 0 the result would
   * be NaN, which is why callers pass length || 1 for lists that may be empty.
   */
  private below = (num: number): number => this.chosen.next().value % num
  private some = <T>(of: T[]) => of.slice(0, 1 + this.below(of.length))
  private isGood = ({isFlawed, isScrap, isStocked}: Piece) => !isFlawed && !isScrap && !isStocked
  private isReady = (piece: Piece) => this.isGood(piece) && piece.place === 'here'
  private where = (is: (piece: Piece) => unknown) => this.pieces.filter(is)
  /** Cut outside, and back without a ticket. */
  private isLoose = (piece: Piece) => this.isReady(piece) && piece.done === 1 && !piece.bundle && !piece.was.has(1)
  /**
   * Cut pieces count as waiting for process 1 as soon as their tickets are printed. Knitted ones
   * must be handed in first.
   */
  private isAtCutters = ({done, bundle}: Piece) => !done && !!bundle && this.kind.cutting !== '织片'
  private waitingFor = (place: number) =>
    this.where(
      piece =>
        this.isGood(piece) &&
        ((piece.place === 'here' && piece.done === place) || (place === 1 && this.isAtCutters(piece))),
    ).length
  private flawedAt = (place: number) =>
    this.where(({isFlawed, done, place: at}) => isFlawed && done === place && at === 'here')

  private enter(name: string, run: () => unknown, needs: Entry[] = [], isOfCutting = false): Entry {
    // Tickets, everything sent out, and returns from process 0 form one chain in which each entry
    // needs the one before. They keep their order even when entries come late; other returns and
    // stocking in are free of it.
    const entry = {name, run, needs: isOfCutting ? [...needs, ...this.lastOfCutting] : needs}
    if (isOfCutting) this.lastOfCutting = [entry]
    this.open.push(entry)
    if (!this.kind.isLate || this.below(2)) this.take(entry)
    return entry
  }
  /** Answers whether it was taken: who stocks in before a colleague has entered the receipt tries again. */
  private take(entry: Entry): boolean {
    if (!entry.needs.every(({isIn}) => isIn)) return false
    try {
      entry.run()
    } catch (error) {
      this.log.push(`${entry.name}: ${error}`)
      return false
    }
    this.log.push(entry.name)
    // The entry must be in the list: for one that isn't, indexOf gives -1 and splice would remove
    // the last entry instead.
    this.open.splice(this.open.indexOf(entry), 1)
    entry.isIn = true
    return true
  }
  private send(place: number, num: number, at: number) {
    const name = this.names[place] ?? ''
    this.enter(`send ${name} ${num} to ${at}`, () => this.plan.send(name, num, at), [], true)
  }
  private back(place: number, nums: number[], at: number) {
    const name = this.names[place] ?? ''
    this.enter(`back ${name} ${nums.join('+')} from ${at}`, () => this.plan.back(name, nums, at), [], !place)
  }
  private begin(piece: Pick<Piece, 'done' | 'place' | 'isKept'>, was = [0]): Piece[] {
    // Never begins more than was ordered: with 60 ordered and 55 begun, a draw of 11 gives 5. Once
    // all are begun it gives none, and callers then enter nothing.
    const num = Math.min(this.ordered - this.pieces.length, 2 + this.below(14))
    const begun = Array.from({length: num}, () => ({...piece, was: new Set(was)}))
    this.pieces.push(...begun)
    return begun
  }
  private printTickets(pieces: Piece[]) {
    if (!pieces.length) return
    const size = pieces.length
    // The id stays 0 until the cutting is entered, so later steps read it only when they run. The
    // size stays as printed, while pieces shrinks when a flawed one comes back from a factory.
    const bundle: Bundle = {id: 0, size, pieces, steps: []}
    for (const piece of pieces) piece.bundle = bundle
    const cut = () => {
      bundle.id = this.plan.cut([size])[0] ?? 0
    }
    bundle.steps.push(this.enter(`cut ${size}`, cut, [], true))
    this.isCut = true
  }

  private readonly actions = [
    () => {
      // Nothing new is cut here while cutting is out at a factory or back without tickets, since
      // new tickets could then mean either.
      if (!this.where(piece => this.isLoose(piece) || (!piece.done && !piece.bundle)).length)
        this.printTickets(this.begin({done: this.isHere[0] ? 0 : 1, place: 'here'}))
    },
    () => this.printTickets(this.where(this.isLoose).slice(0, 9)),
    () => {
      const isKept = !this.kind.isLate && !this.below(3)
      const at = isKept ? both : cutter
      const {length} = this.isOutside[0] ? this.begin({done: 0, place: at, isKept}, isKept ? [0, 1] : [0]) : []
      if (length) this.send(0, length, at)
      if (length && isKept) this.send(1, length, at)
    },
    () => {
      // This factory gets only the sewing entered, so no other pieces may be waiting for it or
      // still be out for cutting; the number sent would be taken for those.
      if (this.kind.isLate || this.waitingFor(1) || this.where(({done, place}) => !done && place !== 'here').length)
        return
      if (this.flawedAt(1).length) return
      const {length} = this.begin({done: 1, place: ownCutter}, [0, 1])
      if (length) this.send(1, length, ownCutter)
    },
    () => this.sendOn(1 + this.below(this.names.length - 1)),
    () => this.comeBack(),
    () => this.comeBack(),
    () => this.mend(1 + this.below(this.names.length - 1)),
    () => this.handOut(),
    () => this.handOut(),
    () => this.handIn(),
    () => this.handIn(),
    () => {
      const finished = this.where(piece => this.isReady(piece) && piece.done === this.names.length)
      if (!finished.length) return
      const going = this.some(finished)
      for (const piece of going) piece.isStocked = true
      this.enter(`stock ${going.length}`, () => this.plan.stockIn(going.length))
    },
    () => this.kind.hasSlips && this.slip(),
  ]

  private sendOn(place: number) {
    const ready = this.where(piece => this.isReady(piece) && piece.done === place)
    // Those without tickets go first.
    const first = ready.find(this.isLoose) ?? ready[this.below(ready.length || 1)]
    if (!first || !this.isOutside[place]) return
    const alike = ready.filter(({bundle}) => bundle === first.bundle)
    const going = first.bundle ? alike : this.some(alike)
    // A number that could also mean mending is sent only if it is all that wait. With 3 flawed and
    // 8 waiting, sending 3 is skipped, while 4 or 8 will do. The method mend keeps to the other
    // side of this rule.
    if (going.length <= this.flawedAt(place).length && going.length !== this.waitingFor(place)) return
    for (const piece of going) {
      piece.place = place
      piece.was.add(place)
    }
    this.send(place, going.length, place)
  }
  private comeBack() {
    const outside = this.where(({place}) => typeof place === 'number')
    const one = outside[this.below(outside.length || 1)]
    if (!one) return
    // Read before the loop, which changes this very piece; the entry below needs the process and
    // factory it came from.
    const {done, place} = one
    const keys = ['done', 'place', 'isKept', 'bundle', 'isFlawed'] as const
    const coming = this.some(outside.filter(piece => keys.every(key => piece[key] === one[key])))
    // Cutting is reported back, but the pieces stay at the factory for sewing: done becomes 1, and
    // the next return is that of process 1.
    const goesOn = !done && one.isKept
    // Fewer than come back, so at least one is good, and none from cutting.
    const flaws = this.kind.hasFlaws && done ? this.below(Math.min(coming.length, 4)) : 0
    for (const [i, piece] of coming.entries()) {
      piece.isFlawed = i < flaws
      if (!goesOn) Object.assign(piece, {place: 'here', isKept: undefined})
      if (!piece.isFlawed) piece.done = done + 1
      else {
        piece.isFinished = done === this.names.length - 1
        if (piece.bundle) piece.bundle.pieces = piece.bundle.pieces.filter(other => other !== piece)
        piece.bundle = undefined
      }
    }
    this.back(done, [coming.length - flaws, flaws], place as number)
  }
  private mend(place: number) {
    // Only pieces without a ticket are mended at a factory; those flawed in the house keep theirs
    // and stay flawed.
    const flawed = this.flawedAt(place).filter(({bundle}) => !bundle)
    if (!flawed.length || !this.isOutside[place]) return
    const going = this.some(flawed)
    if (going.length === this.waitingFor(place)) return
    for (const piece of going) piece.place = place
    this.send(place, going.length, place)
  }
  private handOut() {
    const ready = this.where(piece => this.isReady(piece) && piece.bundle)
    const {bundle, done = 0} = ready[this.below(ready.length || 1)] ?? {}
    const going = bundle?.pieces.filter(({isFlawed}) => !isFlawed) ?? []
    // A ticket that lost a piece to a flaw at a factory is not handed out again.
    if (!bundle || !this.isHere[done] || bundle.pieces.length < bundle.size) return
    if (going.some(piece => !this.isReady(piece) || piece.done !== done)) return
    for (const piece of going) {
      piece.place = 'in hands'
      piece.was.add(done)
    }
    const name = this.names[done] ?? ''
    const take = () => this.plan.take(bundle.id, name, {anyway: true})
    // The steps are copied because this entry joins the same list right after; with the list
    // itself it would need itself and, if it had to wait, never be taken.
    bundle.steps.push(this.enter(`${name} ${bundle.size} taken`, take, [...bundle.steps]))
  }
  private handIn() {
    const taken = this.where(({place}) => place === 'in hands')
    const {bundle, done = 0} = taken[this.below(taken.length || 1)] ?? {}
    if (!bundle) return
    const inHands = bundle.pieces.filter(({place}) => place === 'in hands')
    const flaws = this.kind.hasFlaws && done ? this.below(Math.min(3, inHands.length)) : 0
    for (const [i, piece] of inHands.entries())
      Object.assign(piece, {place: 'here', isFlawed: i < flaws, done: i < flaws ? done : done + 1})
    if (done === this.names.length - 1) for (const piece of bundle.pieces) piece.isFinished = true
    const good = inHands.length - flaws
    // Of a ticket for 10 with 1 flawed earlier, 9 are in hand; if 2 more are flawed, 7 good and 3
    // flawed are entered.
    const handIn = () => this.plan.handIn(bundle.id, good, bundle.size - good)
    bundle.steps.push(this.enter(`${this.names[done]} ${good}+${bundle.size - good}`, handIn, [...bundle.steps]))
  }
  private slip() {
    const {books} = this.plan.factory
    const name = this.names[this.below(this.names.length)] ?? ''
    const [num, at] = [1 + this.below(12), this.below(3)]
    // The keys are also the tables in which setFlag makes the bill void, so each function must
    // return an id of that table. Cutting gives ticket ids, hence the way through the bundle to
    // its record. No piece moves for any of these.
    const slips = {
      processOutBill: () => this.plan.send(name, num, at),
      processReceiveBill: () => this.plan.back(name, [num], at),
      cuttingRecord: () => books.find('bundle', this.plan.cut([num])[0] ?? 0).recordId,
      planStockIn: () => this.plan.stockIn(num),
    }
    const kind = Object.keys(slips)[this.below(4)] as keyof typeof slips
    try {
      const id = slips[kind]()
      this.log.push(`by mistake: ${kind} ${name} ${num} ${at}`)
      this.open.push({name: `${kind} ${name} void`, run: () => books.setFlag(kind, id, -1), needs: []})
    } catch {
      // refused
    }
  }

  work(steps: number) {
    for (let i = 0; i < steps; i++) this.actions[this.below(this.actions.length)]?.()
  }
  /** In any order. Nobody is refused for good who enters the truth, or takes back what isn't true. */
  enterAll() {
    // Taking an entry removes it from the list, so some stops there and the search starts again
    // from the front, until a full pass takes none.
    while (this.open.some(entry => this.take(entry)));
    expect(
      this.open.map(({name}) => name),
      this.log.join('\n'),
    ).toEqual([])
  }
  check() {
    const {plan, names, pieces, isCut} = this
    const num = (is: (piece: Piece) => unknown) => this.where(is).length
    const rings = plan.rings()
    // The last process that any piece has entered. One that all skipped so far is passed over:
    // with 12 cut and process 1 untouched, process 2 also counts these 12 as ready to send.
    let before = 0
    const ofProcesses = names.map((name, place) => {
      const ready = num(
        piece =>
          this.isGood(piece) &&
          ((piece.place === 'here' && piece.done === before + 1) || (!before && this.isAtCutters(piece))),
      )
      const into = num(({was}) => was.has(place))
      const isThere = ({done, isKept}: Piece) => done === place || (place === 1 && isKept && !done)
      // A knitted piece counts as still in process 0 until it is handed in, even though it lies in
      // the house.
      const isAwaited = ({place: at, done, isFlawed}: Piece) =>
        at !== 'here' || (names[0] === '织片' && !done && !isFlawed)
      const inside = num(piece => isThere(piece) && isAwaited(piece))
      if (into) before = place
      const {actualNum, outNum} = rings[place] ?? {}
      // As long as nothing was cut here all that was ordered can be sent out.
      const toSend = place && isCut ? [ready, plan.toSend(name)] : []
      return [
        [name, into - inside, into, toSend[0]],
        [name, actualNum, outNum, toSend[1]],
      ]
    })
    const finished = num(
      piece => !piece.isStocked && piece.place === 'here' && (piece.done === names.length || piece.isFinished),
    )
    // Loose pieces still need tickets, so they count as not yet cut: with 60 ordered, 40 begun and
    // 8 of them loose, 28 are to be cut.
    const wanted = [this.ordered - pieces.length + num(this.isLoose), finished, ...ofProcesses.map(([real]) => real)]
    const shown = [plan.toCut(), plan.proposed().stockInNum, ...ofProcesses.map(([, shown]) => shown)]
    expect(shown, this.log.join('\n')).toEqual(wanted)
  }
}

test.each<[string, Kind]>([
  ['late, in any order', {cutting: '裁剪', isLate: true}],
  ['late, and knitted', {cutting: '织片', isLate: true}],
  ['with slips, flaws and factories that cut what they sew', {cutting: '裁剪', hasSlips: true, hasFlaws: true}],
])('once all that is true was entered, the figures are those of the pieces: %s', (_, kind) => {
  const factory = testFactory()
  fc.assert(
    fc.property(fc.infiniteStream(fc.nat(9999)), chosen => {
      const workshop = new Workshop(factory, kind, chosen)
      for (let day = 0; day < 3; day++) {
        workshop.work(20)
        workshop.enterAll()
        workshop.check()
      }
    }),
    {numRuns: Number(process.env.RUNS ?? 30)},
  )
})
