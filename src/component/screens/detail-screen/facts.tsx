import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {CopyButton} from '@/component/basics/copy-button'
import {DividerLineH} from '@/component/basics/divider-line'
import {type Figure, Figures} from '@/component/basics/figures'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type BillRowConfig, linesOf, type ShownLine} from '@/component/lists/bill-list-item-view/rowConfig'
import {type BillState, tagOf} from '@/component/lists/bill-list-item-view/state'
import {type Product, ProductLine} from '@/component/pictures/product-line'

const {colors} = DefaultTheme

type Props = {
  title?: string
  /** Beside the title: 已作废 and the like. */
  state?: BillState
  about?: Product
  figures?: readonly Figure[]
  rows: BillRowConfig[]
  data: unknown
}

/** What is known of a record, in two columns: the names, and behind them what they hold. */
export const Facts = observer(({title, state, about, figures = [], rows, data}: Props) => {
  const {text, tone} = tagOf(state)
  const known = linesOf(rows, data)
  return (
    <Card>
      <View style={styles.facts}>
        {!!(title || text) && (
          <View style={styles.head}>
            <Txt size={15} bold role={title ? 'heading' : undefined} style={{flex: 1}}>
              {title}
            </Txt>
            {!!text && <Tag text={text} tone={tone} />}
          </View>
        )}
        {about && (
          <View style={{paddingTop: 4, paddingBottom: 10}}>
            <ProductLine product={about} />
          </View>
        )}
        {figures.length > 0 && <Figures figures={figures} style={{paddingTop: 4, paddingBottom: 12}} />}
        {figures.length > 0 && known.length > 0 && <DividerLineH style={{marginBottom: 8}} />}
        {known.map(({row, entries}, place) =>
          row.type === 'custome' ? (
            <View key={place} style={{paddingVertical: 4}}>
              {row.children}
            </View>
          ) : (
            <Fact key={place} row={row} entries={entries} />
          ),
        )}
      </View>
    </Card>
  )
})

function Fact({row: {type, icon}, entries}: ShownLine) {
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
      {icon && <View style={{marginRight: 4}}>{icon}</View>}
      <Txt figures bold={isBold} style={{flexShrink: 1}}>
        {entries.map(({title, value, valueStyle}, place) => (
          <Txt key={place} figures bold={isBold} style={valueStyle}>
            {/* What has a name of its own is told apart as its name is. */}
            {place > 0 && (title ? ' / ' : '　')}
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
  // Large text may need more than its column, but breaks no name.
  name: {minWidth: Math.max(76, r(76)), flexShrink: 0, alignSelf: 'flex-start', paddingRight: 8},
})
