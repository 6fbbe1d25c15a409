import {fromBase64, join} from '../engine/bytes'
import {printHost} from '../engine/host'
import type {BillPrint, Image} from './billRows'
import {LogUtl} from './log'
import {PrintImageSvc} from './printImageSvc'
import {TemplateCommandSvc} from './templateCommandSvc'
import {BTType} from './types'

/** Base64 commands by model and address, for as long as the app runs. Those still being converted too. */
const converted = new Map<string, Promise<string[]>>()

const keyOf = ({url}: Image, {model}: BillPrint) => `${model.id}_${url}`
const isCacheable = ({cacheable = ''}: Image) => !!Number.parseInt(cacheable, 10)

const options = {
  imageWidth: 200,
  imageHeight: 200,
  descPosition: 1,
  margin: 30,
  printerWidth: 680,
  align: 'left',
  column: 1,
}

async function convert(image: Image, {model, transport}: BillPrint) {
  const {id, picturesAs = id, leftMargin = 20} = model
  const hex = await PrintImageSvc.printImages([image], picturesAs, {...options, startX: leftMargin})
  if (image.imageSubType === 'logo') LogUtl.i(`logo数据 ${hex}`)
  return TemplateCommandSvc.NativePrint.hexStrToBase64Arr(hex, transport.type === BTType.SPP ? -1 : 120)
}

const logFailure = (error: Error) => LogUtl.e(`图片缓存失败 ${error.message}`)

async function load(image: Image, print: BillPrint): Promise<string[]> {
  if (!isCacheable(image)) return convert(image, print)
  const {store} = printHost()
  const kept = await store.load(keyOf(image, print))
  if (kept) return JSON.parse(kept)
  const pieces = await convert(image, print)
  store.save(keyOf(image, print), JSON.stringify(pieces)).catch(logFailure)
  return pieces
}

/** Converts a picture that is going to be printed. */
export function preparePicture(image: Image, print: BillPrint): Promise<string[]> {
  const key = keyOf(image, print)
  const known = converted.get(key)
  if (known) return known
  const loading = load(image, print).catch(error => {
    converted.delete(key)
    printHost().store.remove(key).catch(logFailure)
    throw error
  })
  converted.set(key, loading)
  return loading
}

/** The commands that print a picture. */
export async function pictureCommands(image: Image, print: BillPrint): Promise<Uint8Array> {
  const pieces = await preparePicture(image, print)
  if (!isCacheable(image)) converted.delete(keyOf(image, print))
  return join(pieces.map(fromBase64))
}
