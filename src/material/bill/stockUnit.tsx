import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {LineRow} from '../lines/materialLines'

/** Beside a material's name: cloth that was bought by the kilogram is issued and counted by the metre. */
export const stockUnit = ([line]: LineRow[]) =>
  !!line?.stockUnitName && (
    <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
      单位：{line.stockUnitName}
    </Txt>
  )
