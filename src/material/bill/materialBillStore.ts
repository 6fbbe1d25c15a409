import {EditStore} from '@/component/screens/edit-screen'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import type {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {type LineContext, lineOfRow, type MaterialRow, type MaterialSkuLine} from '@/core/material/skuLine'
import {byId} from '@/core/merged'
import {refusalOf} from '@/core/request/errors'
import {plainNumber} from '@/core/typedNumber'
import {MaterialLines, nameOfLine} from '../lines/materialLines'

/**
 * A bill whose lines are materials: read and saved as `{mainBean, details}`. It says what its header's rows are, and how
 * a line is sent. Subclasses carry `@store`.
 */
export abstract class MaterialBillStore<
  Key extends string = string,
  Header extends object = any,
  Answer = any,
> extends EditStore<Key, Header, Answer> {
  materialLines = new MaterialLines()
  /** Counts as unsaved only what was typed since the bill was loaded. */
  private editsAtStart = 0
  protected headerName = 'mainBean'
  protected noLines = '请添加明细'
  /** Where there are lines, and none says how many. */
  protected noNums = '请输入数量'
  /** Quantities below 0 send goods back. */
  canReturn = false

  abstract get materialType(): MaterialType
  protected abstract lineToSend(line: MaterialSkuLine): object

  protected get lineContext(): LineContext {
    const {materialType} = this
    const settings = useGlobalData(BizParamsStore).conversionSettings
    return {materialType, settings, picturesOf: useGlobalData(DocSvc).getImageUrlsByArr}
  }
  /** A stored line as it is shown; `undefined` leaves it out. */
  protected lineOf(row: MaterialRow): MaterialSkuLine | undefined {
    return lineOfRow(row, this.lineContext)
  }

  /** Both may have added the same material. */
  protected readonly lineKeys = [...byId, ({matId, skuId, batchNo}: MaterialSkuLine) => [matId, skuId, batchNo].join()]
  protected get entered(): unknown {
    return this.materialLines.toLines()
  }
  protected setEntered(lines: MaterialSkuLine[]) {
    this.materialLines.bringBack(lines)
  }
  protected said(lines: MaterialSkuLine[]) {
    const plain = (text: string) => plainNumber(text) ?? text
    return lines.filter(this.isTaken).map(line => ({
      of: line,
      name: nameOfLine(line),
      says: {
        数量: plain(line.num),
        单价: plain(line.price),
        // Empty is all of it.
        空差: plain(line.airGap || '100'),
        批号: line.batchNo,
        备注: line.rem,
      },
    }))
  }
  /** Without comparing hundreds of lines with every key. */
  get hasChanged() {
    return !!this.changedItems || this.materialLines.edits !== this.editsAtStart
  }
  protected show(data?: {mainBean?: object; details?: MaterialRow[]}) {
    this.materialLines.fill((data?.details ?? []).flatMap(row => this.lineOf(row) ?? []))
    super.show(data?.mainBean)
  }
  protected keepAsSaved() {
    super.keepAsSaved()
    this.editsAtStart = this.materialLines.edits
  }

  /** Reads anew what is there of each line; what was typed stays. */
  protected refreshStock?(): Promise<void>
  /**
   * Where somebody else was quicker, the lines show what he has left. It may also be that fabric is kept by batch, and this
   * phone hasn't heard of it yet.
   */
  async save() {
    try {
      return await super.save()
    } catch (error) {
      if (refusalOf(error) === 'no_stock') {
        await useGlobalData(BizParamsStore).refresh()
        await this.refreshStock?.().catch(() => {})
      }
      throw error
    }
  }

  protected header(_time: string): object {
    return this.params
  }
  protected content(time: string) {
    const mainBean = this.header(time)
    this.checkLines()
    const details = this.materialLines.toLines().filter(this.isTaken).map(this.lineToSend)
    if (!details.length) throw new Error(this.materialLines.rows.length ? this.noNums : this.noLines)
    return {mainBean, details}
  }
  /** Fails with the message for the user; the header is asked for first. */
  protected checkLines() {
    this.materialLines.check({canReturn: this.canReturn})
  }
  /** Whether a line says anything; the others are not sent. */
  protected isTaken({num}: MaterialSkuLine) {
    return Number(num) !== 0
  }
  protected request(content: object, hashKey: string) {
    return {jsonParam: this.withHeader(content, {hashKey})}
  }
}
