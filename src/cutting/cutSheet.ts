import type {Product} from '@/component/pictures/product-line'
import type {ColorsAndSizes} from '@/component/quantities/quantity-grid'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'

/** What is to be cut for a plan, and how far it is, as lists have it. */
export type CutSheet = {
  id: number
  flag: number
  croppingFlag: number
  planNo: string
  matProductCode: string
  matProductName: string
  totalNum: number
  croppedNum: number
  billTime: string
  simpleProductInfo?: ColorsAndSizes
  qzCaption?: {flag?: string; croppingFlag?: string}
  qzDocCaptions?: {matProductImgIds?: PictureAddresses[]}
}

/** Its plan is finished: nothing more is cut, and nothing voided. */
export const isClosed = ({croppingFlag}: Pick<CutSheet, 'croppingFlag'>) => Number(croppingFlag) === 3

type WithStyle = Partial<Pick<CutSheet, 'matProductCode' | 'matProductName' | 'qzDocCaptions'>>

/** The style that an answer is about. */
export const styleOf = ({matProductCode, matProductName, qzDocCaptions}: WithStyle = {}): Product => ({
  code: matProductCode,
  name: matProductName,
  imageUrls: useGlobalData(DocSvc).getImageUrlsByArr(qzDocCaptions?.matProductImgIds),
})
