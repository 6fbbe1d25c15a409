/*
 * Prints a bill document copy by copy. printXml opens a job unless it is given a write, reads the
 * printer's state and the document, and puts model, transport and send into one object that the
 * later steps share. printCopies picks the rows for each copy, has writeCopy or writeCommands send
 * them, and adds the feed and the cut or pause.
 */
import {needFew} from '../engine/billXml'
import {toBase64} from '../engine/bytes'
import {printHost} from '../engine/host'
import {sleep} from '../engine/util'
import {askState, type PrinterState, waitUntilPrinted} from './answers'
import {writeCommands} from './billCommands'
import {writeCopy} from './billCopy'
import {type BillPrint, imagesOf, isInCopy} from './billRows'
import {numberOf, readMain, type TemplateElement} from './document'
import {preparePicture} from './pictures'
import {templateEsc} from './templateCommandSvc'
import type {TemplateCommunicateSvc} from './templateCommunicateSvc'
import {type TemplatePrinterType, traitsOf, type Write} from './types'

/** Half a metre of white paper, and time enough to tear off a copy. */
const [mostFeed, mostSeconds] = [150, 60]
const upTo = (most: number, value: number) => Math.min(most, Math.max(0, value))

/**
 * Feed and pause are held within their limits: a marginBottom of 400 becomes 150, one of -3
 * becomes 0. A printnum of 2.7 is cut to 2 before needFew gets it.
 */
const settingsOf = ({attributes}: TemplateElement) => ({
  copies: needFew(Math.trunc(numberOf(attributes.printnum, 1))),
  feed: upTo(mostFeed, numberOf(attributes.marginBottom, 5)),
  pauseSeconds: upTo(mostSeconds, numberOf(attributes.paperInterval, 5)),
  /** Counted from 1. */
  firstWithoutImages: numberOf(attributes.pageOfNotPrintBarcode, -1),
})

/** While the first rows are built. Failures show when the pictures are printed. */
function preparePictures(rows: TemplateElement[], print: BillPrint) {
  for (const image of rows.flatMap(imagesOf)) {
    if (image.imagetype !== 'url') continue
    const start = Date.now()
    const end = () => {
      print.transport.imageDownloadTime += Date.now() - start
    }
    // Nobody awaits this promise, so both outcomes end here; otherwise a failed picture would be
    // an unhandled rejection. Pictures prepared side by side each add their own time: two of 200
    // ms add 400.
    preparePicture(image, print).then(end, end)
  }
}

/** The printer waits by itself where it can. */
async function pause(seconds: number, {model, send}: BillPrint) {
  if (seconds > 0 && !model.hasNoPause) await send(templateEsc.pause(seconds))
  else await sleep(seconds * 1000)
}

async function printCopies(main: TemplateElement, print: BillPrint, pausesBefore: (copy: number) => boolean) {
  const {model, send} = print
  const {copies, feed, pauseSeconds, firstWithoutImages} = settingsOf(main)
  const takesSingleCommands = model.wantsSingleCommands && printHost().platform === 'ios'
  for (let copy = 0; copy < copies; copy++) {
    // From the second copy on, a cut takes the place of the pause. With the cut after the loop,
    // three copies give three cuts.
    if (copy && model.cutsPaper) await send(templateEsc.cutPaper())
    else if (pausesBefore(copy)) await pause(pauseSeconds, print)
    // copy counts from 0. With 2, the first copy keeps its images and later ones lose those rows
    // whole; with 1, no copy has them; with 0 or less, nothing is left out.
    const hasImages = firstWithoutImages <= 0 || copy < firstWithoutImages - 1
    const rows = main.all('row').filter(row => isInCopy(row, copy) && (hasImages || !imagesOf(row).length))
    await (takesSingleCommands ? writeCommands(rows, print) : writeCopy(rows, print))
    await send(templateEsc.printNewLine(feed))
  }
  if (model.cutsPaper) await send(templateEsc.cutPaper())
}

export type BillOptions = [
  /** Takes the commands in place of the printer; copies are not kept apart then. */
  write?: Write,
  onImageFailed?: (url: string) => void,
  pausesFirst?: boolean,
  /** Told before the bill is printed. */
  onState?: (state: PrinterState) => void,
  /** How long the printer may take to say that it has printed. */
  checkMilliseconds?: number,
]

export async function printXml(
  xml: string,
  printerType: TemplatePrinterType = {},
  transport: TemplateCommunicateSvc,
  ...[givenWrite, onImageFailed, pausesFirst = false, onState, checkMilliseconds = 3000]: BillOptions
) {
  const write = givenWrite ?? (await transport.beginJob())
  const state = await askState(transport)
  onState?.(state)
  transport.imageDownloadTime = 0
  const main = await readMain(xml)

  const model = traitsOf(printerType)
  const send: BillPrint['send'] = async (command, isText) => {
    // An empty command is not written. Text goes without a second argument, anything else with
    // true.
    if (command.length) await write(toBase64(command), ...(isText ? [] : [true]))
  }
  const print = {model, transport, send, onImageFailed}
  if (!model.hasNoRaster && printHost().platform === 'ios') preparePictures(main.all('row'), print)
  await printCopies(main, print, copy => !givenWrite && (copy > 0 || pausesFirst))
  if (model.hasPrintCheck) await waitUntilPrinted(transport, write, checkMilliseconds)
}
