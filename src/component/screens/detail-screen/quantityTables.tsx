import {type ComponentProps, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Tabs} from '@/component/basics/tabs'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {QuantityTable} from '@/component/quantities/quantity-grid'

/** A table of quantities by colour and size, and what stands over it. */
export type TitledTable = ComponentProps<typeof QuantityTable> & {
  /** 合格品, 次品. */
  title?: string
  /** Before the sum: where the goods are. */
  note?: string
  sum?: string | number
}

/** Quantities by colour and size, one table below the other; with more than three, one at a time. */
export function QuantityTables({tables}: {tables: readonly TitledTable[]}) {
  const [chosen, setChosen] = useState(0)
  if (tables.length <= 3) return tables.map((table, place) => <Table key={table.title ?? place} table={table} />)
  const table = tables[chosen] ?? tables[0]
  return (
    <>
      <Tabs
        items={tables.map(({title = ''}, place) => ({key: String(place), item: {title}}))}
        onTabItemClick={setChosen}
        tabContainerStyle={{alignItems: 'flex-start', borderBottomWidth: 0}}
      />
      {table && <Table table={{...table, title: undefined}} />}
    </>
  )
}

export const hasQuantity = ({cells}: TitledTable) => [...cells.values()].some(num => Number(num) > 0)

const Table = ({table: {title, note, sum, ...quantities}}: {table: TitledTable}) => (
  <>
    {(title || note || sum !== undefined) && (
      <View style={styles.head}>
        <Txt bold style={{flexGrow: 1}}>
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
      <QuantityTable {...quantities} />
    </View>
  </>
)

const styles = StyleSheet.create({
  head: {
    ...{flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12},
    ...{paddingHorizontal: r(12), paddingBottom: 8},
  },
})
