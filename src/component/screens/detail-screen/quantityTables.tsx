import {useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {Tabs} from '@/component/basics/tabs'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {ColorsAndSizes} from '@/component/quantities/quantity-grid'
import {getAddtionValueTemplate, getHeaderTemplate, named} from '@/component/quantities/size-table-input/templates'
import {SkuGridView} from '@/component/quantities/sku-quantity'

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

const leastColumnWidth = 72
/** What the card and its margins take of the window's width. */
const besides = 2 * (r(8) + r(12))

function Grid({style, cells, seconds}: QuantityTable) {
  const window = useWindowDimensions()
  const {spec1Ids, spec2Ids, qzCaption} = style ?? {}
  const {spec1Names = qzCaption?.spec1Ids, spec2Names = qzCaption?.spec2Ids} = style ?? {}
  const columns = named(spec2Ids, spec2Names).length + 1
  const width = Math.max((window.width - besides) / columns, leastColumnWidth)
  const header = getHeaderTemplate(spec2Ids, spec2Names, width)
  return (
    <SkuGridView
      widthByScreen
      containerWidthMinus={besides - 24}
      containerStyle={{marginHorizontal: r(12)}}
      header={header}
      addtionValue={getAddtionValueTemplate(spec1Ids, spec1Names, header, cells)}
      isSumary={!!seconds}
      sumaryValue={seconds}
    />
  )
}

const TitledTable = ({table}: {table: QuantityTable}) => {
  const {title, note, sum} = table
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
      <Grid {...table} />
    </>
  )
}

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: r(12), paddingBottom: 8},
})
