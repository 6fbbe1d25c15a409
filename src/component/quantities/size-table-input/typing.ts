import {compareStructural, computed, observable, runInAction} from 'mobx'
import type {RefObject} from 'react'
import type {ViewInstance} from 'react-native'
import {alertConfirm} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'
import {isStep, nameCell, openNumberPad, type PadKey, shownText, typed} from '@/component/quantities/number-pad'
import {piecesProblem, quantityProblem} from '@/core/typedNumber'
import {cellAt, type GridLayout, type Place, stepFrom} from './grid'

/** The quantities by cell. Observable, so that a key draws only what shows its cell. */
export type Texts = {get: (cellKey: string) => string | undefined}

export type Grid = {
  layout: GridLayout
  texts: Texts
  decimals: boolean
  /** Hears of every change, with the text as typed. */
  write: (cellKey: string, text: string) => void
  /** One quantity for a whole colour, or for a whole size. */
  fill?: (id: string, text: string, isColor: boolean) => void
  /** Brings a cell into sight. */
  follow: (place: Place) => void
}

/** Takes the keys for one grid. */
export class Typing {
  /** The cell that the keys write into. */
  place = observable.box<Place | undefined>(undefined, {deep: false})
  /** What was typed there. Until the first digit, which replaces what stood there, it is nothing. */
  draft = observable.box<string | undefined>()
  /** What stood there when it was chosen. */
  private before = ''

  constructor(
    private view: RefObject<ViewInstance | null>,
    /** As it was drawn last. */
    private grid: RefObject<Grid>,
  ) {}

  /** Why a text is no quantity in this grid. */
  problemOf = (text: string) => (this.grid.current.decimals ? quantityProblem(text) : piecesProblem(text))

  /** What the chosen cell shows. */
  shown = computed(() => {
    const {layout, texts, decimals} = this.grid.current
    const place = this.place.get()
    const cell = place && cellAt(layout.lines, place)
    return cell ? shownText(this.draft.get(), texts.get(cell) ?? '', decimals) : ''
  })
  readShown = () => this.shown.get()
  state = computed(() => {
    const text = this.shown.get()
    if (this.draft.get() === undefined && !Number(text || 0)) return 'empty'
    return this.problemOf(text) ? 'wrong' : 'filled'
  })

  /**
   * What the cells of a row show. The one under the cursor can't be seen: it keeps what stood there until the cursor has
   * left, so that a key does not draw its row anew.
   */
  rowTexts(row: number, {lines}: GridLayout, texts: Texts) {
    const column = computed(() => {
      const place = this.place.get()
      return place?.row === row ? place.column : undefined
    })
    const read = () =>
      lines[row]?.cells.map((key, place) => key && (place === column.get() ? this.before : (texts.get(key) ?? '')))
    return computed(read, {equals: compareStructural})
  }

  private moveTo(place?: Place) {
    const {layout, texts} = this.grid.current
    const cell = place && cellAt(layout.lines, place)
    runInAction(() => {
      this.before = (cell && texts.get(cell)) ?? ''
      this.place.set(place)
      this.draft.set(undefined)
    })
  }

  choose = (place?: Place) => {
    const old = this.place.get()
    const {layout, decimals, fill, follow} = this.grid.current
    if (!place || !cellAt(layout.lines, place) || (old?.row === place.row && old.column === place.column)) return
    if (!old)
      openNumberPad({
        view: this.view,
        decimals,
        canFillRow: !!fill,
        press: this.press,
        write: this.write,
        onClose: () => this.moveTo(undefined),
      })
    this.moveTo(place)
    nameCell(`${layout.lines[place.row]?.name} ${layout.sizes[place.column]?.title}`)
    follow(place)
  }

  /** Answers whether the key did anything: "next" does nothing at the last cell. */
  press = (key: PadKey): boolean => {
    const place = this.place.get()
    const {lines} = this.grid.current.layout
    const cell = place && cellAt(lines, place)
    if (!cell) return false
    if (isStep(key)) {
      const next = stepFrom(place, key, lines)
      this.choose(next)
      return !!next
    }
    if (key === 'fillRow') this.fillRow(place, cell)
    else this.type(cell, key)
    return true
  }

  private write = (text: string) => {
    runInAction(() => this.draft.set(undefined))
    this.press(text)
  }

  private type(cell: string, key: PadKey) {
    const text = this.draft.get() === undefined && key !== 'back' ? '' : this.shown.get()
    const draft = typed(text, key)
    const problem = this.problemOf(draft)
    if (problem && !this.problemOf(text)) Toast.show(problem)
    runInAction(() => {
      this.draft.set(draft)
      this.grid.current.write(cell, draft)
    })
  }

  private async fillRow(place: Place, cell: string) {
    const {layout, texts, fill} = this.grid.current
    const line = layout.lines[place.row]
    const text = texts.get(cell)
    if (!line || !text || this.problemOf(text)) return
    const others = line.cells.map(key => Number((key && texts.get(key)) || 0))
    if (others.some(quantity => quantity && quantity !== Number(text))) {
      const isSure = await alertConfirm(`${line.name}已有不同的数量，都改为${text}吗？`)
      // The question has closed the keys.
      this.choose(place)
      if (!isSure) return
    }
    fill?.(line.color, text, true)
  }
}
