import type {GroupColumn} from '@/component/lists/group-by-view'
import {MaterialType} from '@/core/enums'
import type {PathIn} from '@/core/fieldPath'
import type {StockRow} from './warehouses'

/** Which colour, size or measure a row of stock or of its flow is about. */
export const specColumns: Record<MaterialType, GroupColumn<Pick<StockRow, 'qzCaption'>>[]> = {
  [MaterialType.Fabric]: [
    {
      title: '色号',
      key: 'qzCaption.spec1Id.name',
      type: 'fabricColor',
      hexColorKey: 'qzCaption.spec1Id.colorNumHex',
      width: 96,
    },
  ],
  [MaterialType.Accessories]: [
    {title: '颜色', key: 'qzCaption.spec2Id', width: 80},
    {title: '规格', key: 'qzCaption.spec1Id', width: 80},
  ],
  [MaterialType.Product]: [
    {title: '颜色', key: 'qzCaption.spec1Id', width: 80},
    {title: '尺码', key: 'qzCaption.spec2Id', width: 80},
  ],
}

/** The others share what is left of a card's width. */
export function filled<R>(specs: GroupColumn<R>[], others: {title: string; key: PathIn<R>}[]): GroupColumn<R>[] {
  const room = 333 - specs.reduce((sum, {width}) => sum + width, 0)
  return [...specs, ...others.map(column => ({...column, width: Math.floor(room / others.length)}))]
}
