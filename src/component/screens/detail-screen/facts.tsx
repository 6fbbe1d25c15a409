import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {CopyButton} from '@/component/basics/copy-button'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type BillRowConfig, entriesOf, type ShownEntry} from '@/component/lists/bill-list-item-view/rowConfig'

const {colors} = DefaultTheme

type Props = {
  title?: string
  /** Beside the title: 已作废 and the like. */
  state?: string
  rows: BillRowConfig[]
  data: unknown
}

/** What is known of a record, in two columns: the names, and behind them what they hold. */
export const Facts = observer(({title, state, rows, data}: Props) => (
  <Card>
    <View style={styles.facts}>
      {!!(title || state) && (
        <View style={styles.head}>
          <Txt size={15} bold role="heading" style={{flex: 1}}>
            {title}
          </Txt>
          {!!state && <Tag text={state} tone="off" />}
        </View>
      )}
      {rows
        .filter(({hidden}) => !hidden)
        .map((row, place) => (
          <Fact key={place} type={row.type} entries={entriesOf(row, data)} />
        ))}
    </View>
  </Card>
))

function Fact({type, entries}: {type: BillRowConfig['type']; entries: ShownEntry[]}) {
  const names = entries.flatMap(({title}) => title || []).join('/')
  const isBold = type === 'boldValue'
  const number = type === 'billno' && entries[0]?.raw
  return (
    <View style={styles.fact}>
      {!!names && (
        <Txt color={colors.secondaryInfoColor} style={styles.name}>
          {names}
        </Txt>
      )}
      <Txt figures bold={isBold} style={{flexShrink: 1}}>
        {entries.map(({value, valueStyle}, place) => (
          <Txt key={place} figures bold={isBold} style={valueStyle}>
            {place > 0 && '　'}
            {value}
          </Txt>
        ))}
      </Txt>
      {!!number && <CopyButton text={number} />}
    </View>
  )
}

const styles = StyleSheet.create({
  facts: {paddingHorizontal: r(12), paddingTop: 8, paddingBottom: 8},
  head: {flexDirection: 'row', alignItems: 'center', paddingTop: 4, paddingBottom: 6},
  fact: {minHeight: 28, flexDirection: 'row', alignItems: 'center', paddingVertical: 4},
  name: {width: r(76), flexShrink: 0, alignSelf: 'flex-start'},
})
