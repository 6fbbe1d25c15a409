import {observer} from 'mobx-react-lite'
import {useMemo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {GroupByView} from '@/component/lists/group-by-view'
import type {MaterialType} from '@/core/enums'
import {columnsOf} from './columns'
import type {LineRow, MaterialLines, TypedField} from './materialLines'
import type {ColumnName} from './purposes'

type Props = {
  lines: MaterialLines
  /** Those of the lines that are shown: of one material, or what a search has found. */
  rows?: LineRow[]
  materialType: MaterialType
  /** Beside colour and specification, which always stand there. */
  columns: ColumnName[]
  canReturn?: boolean
  /** Further batches of a colour can be added and taken away. */
  hasBatches?: boolean
  /** A tap on a line. */
  onSelect?: (row: LineRow) => void
  containerStyle?: StyleProp<ViewStyle>
}

/** Lines of a fabric or an accessory, to be filled in or read: `<MaterialLineTable lines={store.lines} columns={['num']} … />`. */
export const MaterialLineTable = observer((props: Props) => {
  const {lines, rows = lines.rows, materialType, columns, canReturn, hasBatches, onSelect, containerStyle} = props
  const [line] = rows
  const names = columns.join()
  const uiConfig = useMemo(
    () => columnsOf(columns, {materialType, line, canReturn, hasBatchEntry: rows.length > 1}),
    [names, materialType, line?.units, canReturn, rows.length > 1],
  )
  const config = useMemo(() => ({uiConfig, rows}), [uiConfig, rows])
  const withRow = (work: (row: LineRow) => void) => (place: number) => {
    const row = rows[place]
    if (row) work(row)
  }
  return (
    <GroupByView
      config={config}
      rowHeight={44}
      groupRowMinHeight={44}
      manageKeyBoard={false}
      containerStyle={containerStyle}
      onChangeText={(text, place, key) => withRow(row => lines.set(row, key as TypedField, text))(place)}
      onBatchValueChange={(text, key) => lines.setAll(rows, key as TypedField, text)}
      onSelectRow={onSelect && withRow(onSelect)}
      onAddBatch={hasBatches ? withRow(lines.addBatch) : undefined}
      onDelete={hasBatches ? withRow(removeBatch) : undefined}
    />
  )
  function removeBatch(row: LineRow) {
    try {
      lines.removeBatch(row)
    } catch (error) {
      alert(messageOf(error))
    }
  }
})
