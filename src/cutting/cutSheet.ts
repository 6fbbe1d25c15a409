import type {Product} from '@/component/pictures/product-line'
import type {ScreenNavigation} from '@/component/screens/screen'
import type {ProduceApi, RowFrom} from '@/core/api'
import {DocSvc, type PictureAddresses} from '@/core/doc/docSvc'
import {type Doubt, isFarMore} from '@/core/doubts'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'

const {cutSheet} = permissionMap.workbench.selfProduce

/** What is to be cut for a plan, and how far it is, as lists have it. */
export type CutSheet = RowFrom<ProduceApi['cutSheetList']>

/** Its plan is finished: nothing more is cut, and nothing voided. */
export const isClosed = ({croppingFlag}: Pick<CutSheet, 'croppingFlag'>) => Number(croppingFlag) === 3

/** Whether somebody of this role can enter what was cut for it. */
export const mayCut = (sheet: CutSheet) =>
  !!sheet.flag && !isClosed(sheet) && useGlobalData(PermissionSvc).hasPermission(cutSheet.add.id)

export const cutFor = (
  {id, simpleProductInfo: productInfo}: CutSheet,
  navigation: ScreenNavigation,
  completionHandler: () => void,
) => navigation.push('CutSheetsCroppingScreen', {id, productInfo, completionHandler})

type Cut = {name: string; num: number; ordered: number; cut: number}

/** Mostly a slip of the finger: much more than was ordered, with what was `cut` before. */
export const farTooMuch = (cells: Cut[]): Doubt => ({
  what: '比下单的多出一半以上',
  where: cells
    .filter(({num, ordered, cut}) => num && isFarMore(cut + num, ordered))
    .map(({name, num, ordered, cut}) => `${name} ${num}件（下单 ${ordered}${cut ? `，已裁 ${cut}` : ''}）`),
})

type WithStyle = {
  matProductCode?: string
  matProductName?: string
  qzDocCaptions?: {matProductImgIds?: PictureAddresses[]}
}

/** The style that an answer is about. */
export const styleOf = ({matProductCode, matProductName, qzDocCaptions}: WithStyle = {}): Product => ({
  code: matProductCode,
  name: matProductName,
  imageUrls: useGlobalData(DocSvc).getImageUrlsByArr(qzDocCaptions?.matProductImgIds),
})
