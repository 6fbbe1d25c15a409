import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {CopyButton} from '@/component/basics/copy-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import type {TxtProps} from '@/component/basics/txt'
import {BillListItemViewRenderHeader} from './header'
import {JoinedValues, SeparateValues} from './lineValues'
import {type Opers, renderOperView} from './operView'
import type {BillRowConfig, ShownEntry, ShownLine} from './rowConfig'

const {colors} = DefaultTheme
const strong = {color: colors.primaryInfoColor}

type LineProps = ShownLine & {
  /** The first one, also below a heading: the room above it is there already. */
  isFirst: boolean
  /** The bill's state stands in the corner: nothing lies under it. */
  isBesideState?: boolean
  renderCustome?: (row: BillRowConfig) => ReactNode
}

export function Line({row, entries, isFirst, isBesideState, renderCustome}: LineProps) {
  const {type, contianerStyle} = row
  const line = [styles.line, !isFirst && {marginTop: 7}, isBesideState && {paddingRight: 56}]
  if (type === 'custome') return renderCustome ? renderCustome(row) : row.children
  if (type === 'header')
    return <BillListItemViewRenderHeader title={entries[0]?.title}>{row.children}</BillListItemViewRenderHeader>
  if (type === 'billno') {
    const number = entries[0]?.raw
    return (
      <View style={[line, {alignItems: 'center'}, contianerStyle]}>
        <Values row={row} entries={entries.map(numberLook)} />
        {!!number && <CopyButton text={number} />}
        {row.children}
      </View>
    )
  }
  return (
    <View style={[line, contianerStyle]}>
      <Values row={row} entries={entries} />
    </View>
  )
}

const numberLook = (entry: ShownEntry) => ({
  ...entry,
  titleStyle: [strong, entry.titleStyle],
  valueStyle: [strong, entry.valueStyle],
})

const Values = ({row, entries, size}: ShownLine & {size?: TxtProps['size']}) =>
  row.seperate ? <SeparateValues entries={entries} /> : <JoinedValues entries={entries} size={size} />

/** The grey foot of a card: who and when, and what else can be done. */
export const BottomLine = ({row, entries, opers}: ShownLine & {opers?: Opers}) => (
  <View style={[styles.bottom, row.contianerStyle]}>
    <View style={{flex: 1, flexDirection: 'row', alignItems: 'center', paddingVertical: 5}}>
      <Values row={row} entries={entries} size={12} />
    </View>
    {!!opers?.items.length && renderOperView(opers)}
  </View>
)

const styles = StyleSheet.create({
  line: {flexDirection: 'row', alignItems: 'flex-start'},
  bottom: {
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    paddingHorizontal: r(12),
    backgroundColor: colors.cardBackgroundColor,
  },
})
