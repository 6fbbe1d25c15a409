import Trash2 from 'lucide-react-native/icons/trash-2'
import {observer} from 'mobx-react-lite'
import {useMemo} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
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
  /** Nothing is typed into them. */
  isRead?: boolean
  /** Puts a bin behind each line. */
  onRemove?: (row: LineRow) => void
  /** A tap on a line. */
  onSelect?: (row: LineRow) => void
  containerStyle?: StyleProp<ViewStyle>
}

/** Lines of a fabric or an accessory, to be filled in or read: `<MaterialLineTable lines={store.lines} columns={['num']} … />`. */
export const MaterialLineTable = observer((props: Props) => {
  const {lines, rows = lines.rows, materialType, columns, canReturn, hasBatches, onSelect, containerStyle} = props
  const {isRead, onRemove} = props
  const canRemove = !!onRemove
  const [line] = rows
  const names = columns.join()
  const uiConfig = useMemo(
    () => columnsOf(columns, {materialType, line, canReturn, hasBatchEntry: rows.length > 1, isRead, canRemove}),
    [names, materialType, line?.units, canReturn, rows.length > 1, isRead, canRemove],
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
      renderCustome={(_column, _row, place = 0) => (
        <Press label="删除" reach={8} onPress={() => onRemove && withRow(onRemove)(place)}>
          <Trash2 size={18} strokeWidth={1.6} color={DefaultTheme.colors.redColor} />
        </Press>
      )}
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
