import {observer} from 'mobx-react-lite'
import type {ReactElement} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {LongList} from '@/component/basics/long-list'
import {r} from '@/component/basics/theme'
import type {MaterialType} from '@/core/enums'
import {HeldStock} from '../heldStock'
import type {ColumnLooks, LooksOf} from '../lines/columns'
import type {LineRow, MaterialLines} from '../lines/materialLines'
import {MaterialLineTable} from '../lines/materialLineTable'
import type {ColumnName} from '../lines/purposes'
import {MaterialHeading} from '../materialHeading'

type Props = {
  lines: MaterialLines
  materialType: MaterialType
  /** Of one material's table: they may depend on its units. */
  columns: (line: LineRow) => ColumnName[]
  /** Below the name: the sum of the group. */
  subtitle?: (rows: LineRow[]) => ReactElement
  /** At the right of the name. */
  side?: (rows: LineRow[]) => ReactElement | false
  isRead?: boolean
  canReturn?: boolean
  hasBatches?: boolean
  hasStockedBatches?: boolean
  looks?: ColumnLooks | LooksOf
  /** The title of a last column that takes lines away. */
  removing?: string
  onSelect?: (row: LineRow) => void
}

/** A bill's lines, a card for each material. */
export const MaterialCards = observer(({lines, ...props}: Props) => (
  <LongList>
    {lines.groups.map(rows => (
      <View key={`${rows[0]?.matId}_${rows[0]?.units.purchaseUnit}`} style={{paddingBottom: 8}}>
        <Card style={{paddingVertical: props.isRead ? 12 : 0}}>
          <MaterialGroup {...props} lines={lines} rows={rows} />
        </Card>
      </View>
    ))}
  </LongList>
))

/** What such a card holds: the material, and its lines. */
export const MaterialGroup = observer(({lines, rows, columns, subtitle, side, ...table}: Props & {rows: LineRow[]}) => {
  const [first] = rows
  if (!first) return null
  return (
    <>
      <MaterialHeading code={first.code} name={first.name} imageUrls={first.imageUrls} isInside={table.isRead}>
        {side?.(rows)}
      </MaterialHeading>
      <HeldStock rows={rows} />
      {subtitle && <View style={{paddingHorizontal: r(12), paddingBottom: 8}}>{subtitle(rows)}</View>}
      <MaterialLineTable
        {...table}
        isBill
        lines={lines}
        rows={rows}
        columns={columns(first)}
        containerStyle={{marginTop: 4, marginBottom: table.isRead ? 0 : 12}}
      />
    </>
  )
})
