import {printHost} from '../engine/host'
import {TemplateDeviceType} from '../engine/models'
import type {ImageOptions, Picture} from './imageConverter'
import {QXPrintUtilManager} from './printUtilManager'

const {PRINTER_ZK_80, PRINTER_ZK_110, SPRT_890, SPRT_587, SPRT_L53I} = TemplateDeviceType

/** Pictures as printer commands, in hexadecimal text. */
export const PrintImageSvc = {
  /** The models that pictures can be converted for. */
  PrinterType: {
    PRINTER_ZK_80,
    PRINTER_ZK_110,
    PRINTER_SPRT_887: SPRT_890,
    PRINTER_SPRT_587: SPRT_587,
    PRINTER_SPRT_L32I: SPRT_L53I,
  },

  printImages: (images: Picture[], modelId: unknown, options: ImageOptions): Promise<string> =>
    printHost().platform === 'ios'
      ? QXPrintUtilManager.dealImageUrlTohexStr(images, modelId, options)
      : QXPrintUtilManager.printImages(images, modelId, options),
}
