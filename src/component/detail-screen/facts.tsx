import {StyleSheet, View} from 'react-native'
import {type BillRowConfig, entriesOf, pathsOf} from '@/component/bill-list-item-view/rowConfig'
import {CopyButton} from '@/component/bill-no-view/copyButton'
import {Card} from '@/component/card'
import {Tag} from '@/component/tag'
import {DefaultTheme, r} from '@/component/theme'
import {Txt} from '@/component/txt'
import {valueAtPath} from '@/core/fieldPath'

const {colors} = DefaultTheme

type Props = {
  title?: string
  /** Beside the title: 已作废 and the like. */
  state?: string
  rows: BillRowConfig[]
  data: unknown
}

/** What is known of a record, in two columns: the names, and behind them what they hold. */
export const Facts = ({title, state, rows, data}: Props) => (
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
          <Fact key={place} row={row} data={data} />
        ))}
    </View>
  </Card>
)

function Fact({row, data}: {row: BillRowConfig; data: unknown}) {
  const entries = entriesOf(row, data)
  const names = entries.flatMap(({title}) => title || []).join('/')
  const number = row.type === 'billno' && valueAtPath(data, pathsOf(row)[0] ?? '')
  return (
    <View style={styles.fact}>
      {!!names && (
        <Txt color={colors.tertiaryInfoColor} style={styles.name}>
          {names}
        </Txt>
      )}
      <Txt figures bold={row.type === 'boldValue'} style={{flexShrink: 1}}>
        {entries.map(({value, valueStyle}, place) => (
          <Txt key={place} figures bold={row.type === 'boldValue'} style={valueStyle}>
            {place > 0 && '　'}
            {value}
          </Txt>
        ))}
      </Txt>
      {!!number && <CopyButton text={String(number)} />}
    </View>
  )
}

const styles = StyleSheet.create({
  facts: {paddingHorizontal: r(12), paddingTop: 8, paddingBottom: 8},
  head: {flexDirection: 'row', alignItems: 'center', paddingTop: 4, paddingBottom: 6},
  fact: {minHeight: 28, flexDirection: 'row', alignItems: 'center', paddingVertical: 4},
  name: {width: r(76)},
})
