import type {GroupColumn} from '@/component/lists/group-by-view'
import type {PathIn} from '@/core/fieldPath'
import type {LineRow} from '@/material'
import type {NeedLine} from './need'
import type {TakeMaterialStore} from './takeMaterialStore'

/** For a plan it says what that needs. */
export type TakenRow = LineRow & Partial<NeedLine>

type Typed = {title: string; key: PathIn<TakenRow>; width: number; placeholder?: string}

const typed = ({placeholder = '输入', ...column}: Typed): GroupColumn<TakenRow> => ({
  ...column,
  type: 'input',
  keyboardType: column.key === 'num' ? 'numeric' : 'default',
  placeholder,
})

/** The quantity stays in sight beside all that is only read. */
export function issueColumns(
  {isAccessories, isEnableBatchNo}: TakeMaterialStore,
  {units, ...line}: LineRow,
): GroupColumn<TakenRow>[] {
  const per = (unit: string, isTold = units.isConverted) => (isTold && unit ? `/${unit}` : '')
  const stock = `库存${per(line.stockUnitName)}`
  const num = `数量${per(line.stockUnitName)}`
  if (isEnableBatchNo)
    return [
      {title: '色号', key: 'spec1', width: 80, type: 'fabricColor'},
      {title: '批号', key: 'batchNo', width: 108, type: 'custome'},
      {title: stock, key: 'invNum', width: 68},
      typed({title: num, key: 'num', width: 77}),
    ]
  const width = isAccessories ? 44 : 49
  return [
    ...(isAccessories
      ? [{title: '颜色', key: 'spec2', width: 46} as const, {title: '规格', key: 'spec1', width: 52} as const]
      : [{title: '色号', key: 'spec1', width: 76, type: 'fabricColor'} as const]),
    {title: stock, key: 'invNum', width},
    {title: `待入库${per(line.purchaseUnitName, units.isConverted || isAccessories)}`, key: 'purchaseNum', width},
    {title: '用量', key: 'stdDosage', width},
    {title: '已用', key: 'actualDosage', width},
    typed({title: num, key: 'num', width: 59}),
  ]
}

export function returnColumns({isAccessories, isEnableBatchNo}: TakeMaterialStore): GroupColumn<TakenRow>[] {
  const placeholder = '请输入'
  if (isAccessories)
    return [
      {title: '颜色', key: 'spec2', width: 110},
      {title: '规格', key: 'spec1', width: 110},
      typed({title: '数量', key: 'num', width: 113, placeholder}),
    ]
  return [
    {title: '颜色', key: 'spec1', width: 120, type: 'fabricColor'},
    ...(isEnableBatchNo ? [typed({title: '批号', key: 'batchNo', width: 120, placeholder})] : []),
    typed({title: '数量', key: 'num', width: isEnableBatchNo ? 93 : 213, placeholder}),
  ]
}
