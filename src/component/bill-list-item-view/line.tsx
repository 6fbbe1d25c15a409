import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {CopyButton} from '@/component/bill-no-view/copyButton'
import {DefaultTheme, r} from '@/component/theme'
import {valueAtPath} from '@/core/fieldPath'
import {BillListItemViewRenderHeader} from './header'
import {JoinedValues, SeparateValues} from './lineValues'
import {type Opers, renderOperView} from './operView'
import {type BillRowConfig, entriesOf, pathsOf, type ShownEntry} from './rowConfig'

const {colors} = DefaultTheme
const strong = {color: colors.primaryInfoColor}

type Props = {row: BillRowConfig; data: unknown; renderCustome?: (row: BillRowConfig) => ReactNode}

export function Line({row, data, renderCustome}: Props) {
  const {type, contianerStyle} = row
  const entries = entriesOf(row, data)
  if (type === 'custome') return renderCustome?.(row)
  if (type === 'header')
    return <BillListItemViewRenderHeader title={entries[0]?.title}>{row.children}</BillListItemViewRenderHeader>
  if (type === 'billno') {
    const number = valueAtPath(data, pathsOf(row)[0] ?? '')
    return (
      <View style={[styles.line, styles.number, contianerStyle]}>
        <Values row={row} entries={entries.map(numberLook)} />
        {number !== undefined && number !== null && <CopyButton text={String(number)} />}
      </View>
    )
  }
  return (
    <View style={[styles.line, contianerStyle]}>
      <Values row={row} entries={entries} />
    </View>
  )
}

const numberLook = (entry: ShownEntry) => ({
  ...entry,
  titleStyle: [strong, entry.titleStyle],
  valueStyle: [strong, entry.valueStyle],
})

const Values = ({row, entries}: {row: BillRowConfig; entries: ShownEntry[]}) =>
  row.seperate ? <SeparateValues entries={entries} /> : <JoinedValues entries={entries} />

type BottomProps = {row: BillRowConfig; data: unknown; opers?: Opers}

/** The grey foot of a card: who and when, and what else can be done. */
export const BottomLine = ({row, data, opers}: BottomProps) => (
  <View style={[styles.bottom, row.contianerStyle]}>
    <View style={{flex: 1, flexDirection: 'row', alignItems: 'center'}}>
      <Values row={row} entries={entriesOf(row, data)} />
    </View>
    {!!opers?.items.length && renderOperView(opers)}
  </View>
)

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'flex-start', marginTop: 7},
  number: {marginTop: 0, alignItems: 'center'},
  bottom: {
    height: 40,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: r(12),
    backgroundColor: colors.cardBackgroundColor,
  },
})
