import {fromBase64, join} from '../engine/bytes'
import {printHost} from '../engine/host'
import type {PrinterTraits} from '../engine/models'
import type {Image} from './billRows'
import {LogUtl} from './log'
import {PrintImageSvc} from './printImageSvc'
import {qrBitmap, rasterCommand} from './raster'
import {TemplateCommandSvc} from './templateCommandSvc'
import {BTType} from './types'

/** A picture at an address, for a printer. */
type Picture = {url: string; isCacheable: boolean; isLogo: boolean; model: PrinterTraits; type: BTType}

export const pictureOf = (image: Image, model: PrinterTraits, type: BTType): Picture => ({
  url: image.url ?? '',
  isCacheable: !!Number.parseInt(image.cacheable ?? '', 10),
  isLogo: image.imageSubType === 'logo',
  model,
  type,
})

/** Base64 commands by model and address, for as long as the app runs. Those still being converted too. */
const converted = new Map<string, Promise<string[]>>()

const keyOf = ({model, url}: Picture) => `${model.id}_${url}`

const dots = 200
const startX = ({leftMargin = 20}: PrinterTraits) => leftMargin

export const qrPicture = (text: string, model: PrinterTraits) => rasterCommand(qrBitmap(text, dots), startX(model))

async function convert({url, isLogo, model, type}: Picture) {
  const options = {imageWidth: dots, imageHeight: dots, startX: startX(model)}
  const hex = await PrintImageSvc.printImages([{url}], model.picturesAs ?? model.id, options)
  if (isLogo) LogUtl.i(`logo数据 ${hex}`)
  return TemplateCommandSvc.NativePrint.hexStrToBase64Arr(hex, type === BTType.SPP ? -1 : 120)
}

const logFailure = (error: Error) => LogUtl.e(`图片缓存失败 ${error.message}`)

async function load(picture: Picture): Promise<string[]> {
  if (!picture.isCacheable) return convert(picture)
  const {store} = printHost()
  const kept = await store.load(keyOf(picture))
  if (kept) return kept
  const pieces = await convert(picture)
  store.save(keyOf(picture), pieces).catch(logFailure)
  return pieces
}

/** Converts a picture that is going to be printed. */
export function preparePicture(picture: Picture): Promise<string[]> {
  const key = keyOf(picture)
  const known = converted.get(key)
  if (known) return known
  const loading = load(picture).catch(error => {
    converted.delete(key)
    printHost().store.remove(key).catch(logFailure)
    throw error
  })
  converted.set(key, loading)
  return loading
}

/** The commands that print a picture. */
export async function pictureCommands(picture: Picture): Promise<Uint8Array> {
  const pieces = await preparePicture(picture)
  if (!picture.isCacheable) converted.delete(keyOf(picture))
  return join(pieces.map(fromBase64))
}
