import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import type {ChosenMaterial} from './bill-of-materials/usageEntry'

/** Of a material that came from a list, or from a stored bill. */
export const picturesOf = ({imageUrls, qzDocCaptions, imgIds}: ChosenMaterial) =>
  imageUrls ?? useGlobalData(DocSvc).getImageUrlsByArr(qzDocCaptions?.imgIds, imgIds)
