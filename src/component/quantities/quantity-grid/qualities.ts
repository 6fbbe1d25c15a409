import type {Said} from '@/component/forms/form-store'
import {ProductType} from '@/core/enums'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import {type Cells, type ColorsAndSizes, type Filling, Quantities, type SkuRow, sumByCell} from './quantities'

/** What a line says of one quality. */
export type QualityRow = SkuRow & {qualityFlag: number}

/** In the order in which they are shown and sent. */
export const qualityKinds = [
  {type: ProductType.qualified, title: '合格品', qualityFlag: 1},
  {type: ProductType.defective, title: '次品', qualityFlag: 2},
  {type: ProductType.scraps, title: '残品', qualityFlag: 3},
] as const

type Flawed = {defective?: Cells; scraps?: Cells}

/** What came back or is stocked in, by colour, size and quality. `QualityGrid` shows and edits it. */
@store
export class Qualities {
  qualified = new Quantities({onChange: key => this.typed.add(key)})
  defective = new Quantities({onChange: key => this.leaveTheRest(key)})
  scraps = new Quantities({onChange: key => this.leaveTheRest(key)})
  /** The quality that the grid shows. */
  shown = ProductType.qualified
  /** By cell, where a proposal was made of it. */
  awaited?: ReadonlyMap<string, string>
  /** What of it is known to be defective or scrap. */
  private flawed: Flawed = {}
  /** The qualified cells that the user has changed. */
  private typed = new Set<string>()

  show(type: ProductType) {
    this.shown = type
  }

  /**
   * Begins with all that is awaited as qualified, but for what is known to be `flawed`. What is then typed as defective or
   * scrap leaves fewer of them.
   */
  propose(
    style: ColorsAndSizes | undefined,
    awaited: ReadonlyMap<string, string>,
    open?: Filling['open'],
    flawed: Flawed = {},
  ) {
    this.typed = new Set()
    this.awaited = awaited
    this.flawed = flawed
    this.qualified.fill(style, awaited, {open, hints: awaited})
    this.defective.fill(style, flawed.defective, {open})
    this.scraps.fill(style, flawed.scraps, {open})
    for (const cells of [flawed.defective, flawed.scraps]) for (const key of cells?.keys() ?? []) this.leaveTheRest(key)
  }

  /** More or less is awaited than when it was proposed. What the user has typed stays. */
  proposeAnew(awaited: ReadonlyMap<string, string>, flawed = this.flawed) {
    for (const kind of ['defective', 'scraps'] as const)
      if (flawed[kind]) this[kind].proposeAnew(flawed[kind], this.flawed[kind])
    this.flawed = flawed
    const nothing = [...(this.awaited?.keys() ?? [])].map(key => [key, '0'] as const)
    this.awaited = new Map([...nothing, ...awaited])
    this.qualified.setHints(this.awaited)
    for (const key of this.awaited.keys()) this.leaveTheRest(key)
  }

  /** Begins with the lines of a bill, each with its `qualityFlag` and `num`. Several of one cell count together. */
  fill(style: ColorsAndSizes | undefined, lines: readonly QualityRow[], open?: Filling['open']) {
    this.awaited = undefined
    for (const {type, qualityFlag} of qualityKinds) {
      const cells = sumByCell(lines.filter(line => Number(line.qualityFlag) === qualityFlag))
      this[type].fill(style, cells, {open, hints: type === ProductType.qualified ? cells : undefined})
    }
  }

  private leaveTheRest(key: string) {
    const awaited = this.awaited?.get(key)
    if (awaited === undefined || this.typed.has(key)) return
    const rest = numberUtil.minus(numberUtil.minus(awaited, this.defective.cells.get(key)), this.scraps.cells.get(key))
    this.qualified.cells.set(key, String(Math.max(0, rest)))
  }

  get hasChanged() {
    return qualityKinds.some(({type}) => this[type].hasChanged)
  }
  /** As those of `Quantities`. */
  get entered() {
    return Object.fromEntries(qualityKinds.map(({type}) => [type, this[type].entered]))
  }
  enter(entered: Record<string, Record<string, string>>) {
    for (const {type} of qualityKinds) this[type].enter(entered[type] ?? {})
  }
  said(entered: Record<string, Record<string, string>>): Said[] {
    return qualityKinds.flatMap(({type, title: name}) =>
      this[type].said(entered[type] ?? {}).map(({says}) => ({name, says})),
    )
  }
  /** By cell, all qualities together. What is no quantity doesn't count yet. */
  get sums(): ReadonlyMap<string, number> {
    const sums = new Map<string, number>()
    for (const {type} of qualityKinds)
      for (const [key, num] of this[type].cells) sums.set(key, numberUtil.plus(sums.get(key), num))
    return sums
  }
  /** What a bill sends: qualified, defective, scrap, each with its `qualityFlag`. Checked like those. */
  toLines() {
    return qualityKinds.flatMap(({type, qualityFlag}) => this[type].toLines().map(line => ({qualityFlag, ...line})))
  }
}
