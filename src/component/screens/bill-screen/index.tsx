import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type EditTable, editScreen} from '@/component/screens/edit-screen'
import type {At} from '@/component/screens/screen'
import type {BillStore} from './billStore'
import {Lines, type LinesTable} from './lines'

export {type BillLine, BillStore} from './billStore'

export type BillTable<S> = EditTable<S> & {
  lines: LinesTable<S>
  /** What stands beside 保存: the bill's total. */
  total?: (at: At<S>) => string
}

/** A bill with lines as a whole screen: header form, lines, total, one button. */
export function billScreen<S extends BillStore<any, any>>(Store: new (...args: any[]) => S, table: BillTable<S>) {
  const {lines, total, below, foot, ...edit} = table
  return editScreen<S>(Store, {
    ...edit,
    below: at => (
      <>
        <Lines table={lines} at={at} />
        {below?.(at)}
      </>
    ),
    foot: at => (
      <>
        {total && (
          <Txt size={16} bold figures color={DefaultTheme.colors.priceColor} style={{flexShrink: 1}}>
            {total(at)}
          </Txt>
        )}
        {foot?.(at)}
      </>
    ),
  })
}
