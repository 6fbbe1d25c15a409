import {Cpcl, type Page, startsPage} from './cpcl'
import {EscPos} from './escpos'
import {Input, type Reading} from './input'
import {Receipt} from './receipt'
import type {Sheet, Ticket} from './sheet'
import {isLabelCommand, startsLabels, Tspl} from './tspl'

export type Device = {
  paperWidth: number
  print: (ticket: Ticket) => void
  /** Why a command was not carried out. */
  note: (text: string) => void
  answer: (bytes: Uint8Array) => void
  /** One byte with a bit for each trouble. */
  status: () => number
  version: () => string
  install: (version: string) => void
}

/** Turns what a printer is sent into tickets. All printers here speak three languages and know them apart. */
export class Interpreter {
  private input = new Input()
  private receipt: Receipt
  private escpos: EscPos
  private tspl: Tspl
  private cpcl: Cpcl
  private current: EscPos | Tspl | Cpcl
  private work = this.run()
  private isReading = false

  constructor(private device: Device) {
    const {input} = this
    this.receipt = new Receipt(device.paperWidth, device.print)
    this.escpos = new EscPos(input, this.receipt, device)
    this.tspl = new Tspl(input, device.paperWidth, (label, copies) => this.printLabel(label, copies))
    this.cpcl = new Cpcl(input, device.paperWidth, page => this.printPage(page))
    this.current = this.escpos
  }

  /** Waits for the rest of a command, or of a label. */
  get isMidway() {
    return this.isReading || this.tspl.isDrawn || !!this.cpcl.page
  }

  get isUpgrading() {
    return this.escpos.isUpgrading
  }

  read(bytes: Uint8Array) {
    this.input.push(bytes)
    this.work.next()
  }

  /** Nothing more comes: a receipt is torn off where it stands. */
  end() {
    this.input.isOver = true
    this.work.next()
    this.receipt.tearOff()
    if (this.tspl.isDrawn || this.cpcl.page) this.device.note('没有收到 PRINT，最后一张标签没有打印')
  }

  private *run(): Reading {
    for (; yield* this.input.has(1); this.isReading = false)
      try {
        this.isReading = true
        this.current = yield* this.language()
        yield* this.current.command()
      } catch (error) {
        this.device.note((error as Error).message)
      }
  }

  private *language(): Reading<EscPos | Tspl | Cpcl> {
    const {escpos, tspl, cpcl, current, receipt, input} = this
    if (cpcl.page) return cpcl
    const first = yield* input.peek()
    if (first === 10 || first === 13) return current
    if (first < 32 || first > 127 || !receipt.isAtLineStart) return escpos
    const line = yield* input.ahead()
    if (startsPage.test(line)) return cpcl
    return startsLabels.test(line) || (receipt.isBlank && isLabelCommand.test(line)) ? tspl : current
  }

  private printLabel(label: Sheet, copies: number) {
    if (!(copies >= 1)) throw new Error(`打印份数有误 ${copies}`)
    this.receipt.tearOff()
    this.device.print(label.ticket('标签', copies))
  }

  /** In the midst of a receipt it is a part of it. */
  private printPage({sheet, copies, waits}: Page) {
    if (!this.receipt.isBlank && copies === 1) this.receipt.paste(sheet)
    else if (sheet.drawing || !waits) this.printLabel(sheet, copies)
    if (waits) this.receipt.tearOff()
  }
}
