import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Tabs} from '@/component/basics/tabs'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type ColorsAndSizes, QuantityTable as ReadQuantities} from '@/component/quantities/quantity-grid'

type Cells = ReadonlyMap<string, string>

export type QuantityTable = {
  /** 合格品, 次品. */
  title?: string
  /** Before the sum: where the goods are. */
  note?: string
  sum?: string | number
  style?: ColorsAndSizes
  /** Quantities by colour and size. */
  cells: Cells
  /** Shown behind them, in red: what is received or delivered of them. */
  seconds?: Cells
}

/** Quantities by colour and size, one table below the other; with more than three, one at a time. */
export function QuantityTables({tables}: {tables: readonly QuantityTable[]}) {
  const [chosen, setChosen] = useState(0)
  if (tables.length <= 3) return tables.map((table, place) => <TitledTable key={table.title ?? place} table={table} />)
  const table = tables[chosen] ?? tables[0]
  return (
    <>
      <Tabs
        items={tables.map(({title = ''}, place) => ({key: String(place), item: {title}}))}
        onTabItemClick={setChosen}
        tabContainerStyle={{alignItems: 'flex-start', borderBottomWidth: 0}}
      />
      {table && <TitledTable table={{...table, title: undefined}} />}
    </>
  )
}

export const hasQuantity = ({cells}: QuantityTable) => [...cells.values()].some(num => Number(num) > 0)

const TitledTable = ({table}: {table: QuantityTable}) => {
  const {title, note, sum, cells, seconds} = table
  return (
    <>
      {(title || note || sum !== undefined) && (
        <View style={styles.head}>
          <Txt bold style={{flex: 1}}>
            {title}
          </Txt>
          <Txt size={13} figures color={DefaultTheme.colors.secondaryInfoColor}>
            {note}
            {sum !== undefined && ' 总数 '}
            <Txt size={15} bold figures>
              {sum}
            </Txt>
          </Txt>
        </View>
      )}
      <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
        <ReadQuantities style={table.style} cells={cells} done={seconds} />
      </View>
    </>
  )
}

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: r(12), paddingBottom: 8},
})
