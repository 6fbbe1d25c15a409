import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'

type Info = {matProductCode?: string; matProductName?: string}

/** The style of a plan as its bills answer it, to be shown. */
export const productOf = (info?: Info) =>
  info && {
    code: info.matProductCode,
    name: info.matProductName,
    imageUrls: useGlobalData(DocSvc).picturesIn(info, 'matProductImgIds'),
  }
