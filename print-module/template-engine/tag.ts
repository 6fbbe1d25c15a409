import {toBase64} from '../engine/bytes'
import type {PrinterTraits} from '../engine/models'
import {numberOf, readMain, type TemplateElement} from './document'
import {LogUtl} from './log'
import {barcodeOf} from './tagBarcode'
import {templateCpcl as cpcl} from './templateCommandSvc'
import type {TemplateCommunicateSvc} from './templateCommunicateSvc'
import {type TemplatePrinterType, traitsOf, type Write} from './types'

/** `high` and `width` of a label, in millimetres. */
export type LabelSettings = ReadonlyMap<string, unknown>

/** In dots. */
type Page = {height: number; width: number; left: number; top: number; gap: number; model: PrinterTraits}

const dotsPerMillimetre = 8

function sizeOf(settings?: LabelSettings) {
  if (!settings) LogUtl.e('未设置标签宽高,将使用默认的40*60,可通过调用 TamroPrintSvc.setPrintSetting 来设置')
  const dots = (key: string, otherwise: number) =>
    dotsPerMillimetre * (numberOf(settings?.get(key), otherwise) || otherwise)
  return {height: dots('high', 40), width: dots('width', 60)}
}

const fonts = [
  {font: 55, magnification: 1, height: 16},
  {font: 24, magnification: 1, height: 16},
  {font: 55, magnification: 2, height: 24},
  {font: 24, magnification: 2, height: 32},
]

function fontOf({attributes}: TemplateElement) {
  const font = numberOf(attributes.font, 1)
  return fonts[font < 0 ? 1 : Math.min(3, Math.trunc(font))]
}

/** Centred text moves to the left, the further the more to the right it begins. */
function centreOf({model, left}: Page) {
  if (model.centresOnPage) return 0
  const shift = left < 130 || left > 180 ? 0 : Math.max(20, 10 * Math.ceil((left - 120) / 10))
  return Math.max(0, left - shift)
}

/** A row's commands, and how much further down the next one begins. */
function rowOf(row: TemplateElement, y: number, page: Page) {
  const {model, left, gap} = page
  const [image] = row.all('image')
  if (image) {
    const {commands, height} = barcodeOf(image, model, {left, y})
    return {commands, down: height && height + gap}
  }
  const {font, magnification, height} = fontOf(row)
  const isCentred = row.attributes.align === 'center' && !model.isLeftOnly
  const [textAt, x] = isCentred ? [cpcl.centerText, centreOf(page)] : [cpcl.text, left]
  return {commands: [textAt(font, magnification, x, y, row.text)], down: (isCentred ? 20 : 10) + height + 5 + gap}
}

function commandsOf(label: TemplateElement, page: Page) {
  const rows = label.all('row')
  if (!rows.length) throw new Error('请在标签打印设置中打开需要打印的内容')
  const {height, width, left, top, model} = page
  const start = [cpcl.printAreaSize(0, 200, 200, height, numberOf(label.attributes.printnum, 1))]
  if (model.needsLabelWidth) start.push(cpcl.printPageWidth(width - left))
  let y = top
  const placed = rows.flatMap(row => {
    const {commands, down} = rowOf(row, y, page)
    y += down
    return commands
  })
  return [...start, ...placed, cpcl.form(), cpcl.print()]
}

/** Prints labels, each on a page of its own. */
export async function printTagXml(
  xml: string,
  printerType: TemplatePrinterType = {},
  transport: Pick<TemplateCommunicateSvc, 'beginJob'>,
  settings?: LabelSettings,
  givenWrite?: Write,
) {
  const size = sizeOf(settings)
  const main = await readMain(xml)
  LogUtl.i(xml)
  const page = {
    ...size,
    left: numberOf(main.attributes.leftSize, 0),
    top: Math.round(numberOf(main.attributes.marginTop, 0)),
    gap: numberOf(main.attributes.lineMarginBottom, 0),
    model: traitsOf(printerType),
  }
  const write = givenWrite ?? (await transport.beginJob())
  for (const label of main.all('label'))
    for (const command of commandsOf(label, page)) await write(toBase64(command), true)
}
