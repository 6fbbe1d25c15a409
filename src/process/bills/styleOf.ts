import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'

export type OfStyle = {matProductCode?: string; matProductName?: string}

/** What the sheet that changes a bill says of it. */
export const nameOfBill = (style?: OfStyle, bill?: {processName?: string; billNo?: string}) =>
  [style?.matProductCode, bill?.processName, bill?.billNo].filter(Boolean).join(' · ')

/** The style of a plan as its bills answer it, to be shown. */
export const productOf = (info?: OfStyle) =>
  info && {
    code: info.matProductCode,
    name: info.matProductName,
    imageUrls: useGlobalData(DocSvc).picturesIn(info, 'matProductImgIds'),
  }
