import Trash2 from 'lucide-react-native/icons/trash-2'
import {observer} from 'mobx-react-lite'
import {useMemo} from 'react'
import {type StyleProp, View, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {entersDown} from '@/component/forms/next-field'
import {GroupByView, GroupByViewInput, type GroupColumn} from '@/component/lists/group-by-view'
import type {MaterialType} from '@/core/enums'
import {type ColumnLooks, columnsOf, type LooksOf} from './columns'
import type {LineRow, MaterialLines, TypedField} from './materialLines'
import type {ColumnName} from './purposes'

type Props = {
  lines: MaterialLines
  /** Those of the lines that are shown: of one material, or what a search has found. */
  rows?: LineRow[]
  materialType: MaterialType
  /** Beside colour and measure, which always stand there. */
  columns: ColumnName[]
  canReturn?: boolean
  /** Further batches of a colour can be added and taken away. */
  hasBatches?: boolean
  /** Batches that are in stock are only read; that of an added line is typed. */
  hasStockedBatches?: boolean
  isBill?: boolean
  /** Made once, not anew at each drawing. */
  looks?: ColumnLooks | LooksOf
  /** Nothing is typed into them. */
  isRead?: boolean
  /** Puts a bin behind each line, in a column of this title. */
  removing?: string
  /** A tap on a line. */
  onSelect?: (row: LineRow) => void
  containerStyle?: StyleProp<ViewStyle>
}

/** Lines of a fabric or an accessory, to be filled in or read: `<MaterialLineTable lines={store.lines} columns={['num']} … />`. */
export const MaterialLineTable = observer((props: Props) => {
  const {lines, rows = lines.rows, materialType, columns, canReturn, hasBatches, onSelect, containerStyle} = props
  const {isRead, removing, hasStockedBatches, isBill, looks} = props
  // Where all that a material comes in is shown, each colour keeps a line.
  const keepsColors = !isBill || hasStockedBatches
  const [line] = rows
  const names = columns.join()
  const uiConfig = useMemo(
    () =>
      columnsOf(columns, {
        ...{materialType, line, canReturn, isRead, removing, hasStockedBatches, isBill, looks},
        hasBatchEntry: rows.length > 1,
      }),
    [names, materialType, line?.units, canReturn, rows.length > 1, isRead, removing, hasStockedBatches, isBill, looks],
  )
  const config = useMemo(() => ({uiConfig, rows}), [uiConfig, rows])
  // A field needs room for a finger.
  const height = isRead ? 36 : 44
  const withRow = (work: (row: LineRow) => void) => (place: number) => {
    const row = rows[place]
    if (row) work(row)
  }
  return (
    <View {...entersDown}>
      <GroupByView
        config={config}
        rowHeight={height}
        groupRowMinHeight={height}
        manageKeyBoard={false}
        containerStyle={containerStyle}
        onChangeText={(text, place, key) => withRow(row => lines.set(row, key as TypedField, text))(place)}
        tableName={line?.name || line?.code}
        onBatchValueChange={(text, key) => lines.setAll(rows, key as TypedField, text)}
        onSelectRow={onSelect && withRow(onSelect)}
        onAddBatch={hasBatches ? withRow(lines.addBatch) : undefined}
        onDelete={hasBatches ? withRow(keepsColors ? removeBatch : lines.remove) : undefined}
        renderCustome={(column, row, place = 0) =>
          column.key === 'batchNo' ? (
            <StockedBatch
              column={column}
              row={row}
              onChangeText={text => withRow(row => lines.set(row, 'batchNo', text))(place)}
            />
          ) : (
            <Press label="删除" reach={8} onPress={() => withRow(lines.remove)(place)} style={{alignItems: 'center'}}>
              <Trash2 size={18} strokeWidth={1.6} color={DefaultTheme.colors.redColor} />
            </Press>
          )
        }
      />
    </View>
  )
  function removeBatch(row: LineRow) {
    try {
      lines.removeBatch(row)
    } catch (error) {
      alert(messageOf(error))
    }
  }
})

type BatchProps = {column: GroupColumn; row: LineRow; onChangeText: (text: string) => void}

/** Of a line that was added nobody knows yet what is there. */
const StockedBatch = observer(({column, row, onChangeText}: BatchProps) =>
  row.invNum === '' ? (
    <GroupByViewInput config={column} data={row} index={0} onChangeText={onChangeText} />
  ) : (
    <Txt size={13} figures color={DefaultTheme.colors.secondaryInfoColor} style={{textAlign: 'center'}}>
      {row.batchNo}
    </Txt>
  ),
)
