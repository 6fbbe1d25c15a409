import {Fragment} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type DataTableColumn, DataTableView, type TableRow} from '@/component/quantities/data-table-view'
import {textOf} from '@/component/quantities/data-table-view/cells'
import {widthScale} from '@/component/quantities/data-table-view/column'
import {tableFrame} from '@/component/quantities/data-table-view/frame'
import {cellKey} from '@/component/quantities/size-table-input/templates'

const {colors, list} = DefaultTheme

type Props = {
  header: readonly DataTableColumn[]
  addtionValue: readonly TableRow[]
  /** Shows a second figure behind each quantity: cut, delivered, received of what was planned. */
  isSumary?: boolean
  /** The second figures by cell. */
  sumaryValue?: {get: (cellKey: string) => unknown}
  opacity?: number
  containerStyle?: StyleProp<ViewStyle>
  containerWidthMinus?: number
  widthByScreen?: boolean
  listKey?: string
}

/** Quantities by colour and size, only to read. Nothing stands where there is nothing, so that the eye finds figures. */
export function SkuGridView({
  header,
  addtionValue,
  isSumary,
  sumaryValue,
  opacity = 1,
  containerStyle,
  ...table
}: Props) {
  const scale = widthScale(table.widthByScreen)
  const row = (record: TableRow, isHeader: boolean, isLast: boolean) => (
    <>
      <View style={[styles.row, isHeader && styles.header]}>
        {header.map(({key, title, width}, column) => {
          const isQuantity = !isHeader && column > 0
          const isShown = !isQuantity || Number.parseInt(record[key], 10) > 0
          return (
            <Txt
              key={key}
              size={13}
              figures
              numberOfLines={1}
              color={isQuantity ? undefined : colors.secondaryInfoColor}
              style={{width: width * scale, marginLeft: record.marginLeft, textAlign: 'center'}}
            >
              {isShown && (isHeader ? title : textOf(record[key]))}
              {isShown && isQuantity && isSumary && (
                <Fragment>
                  /
                  <Txt size={13} figures color={colors.redColor}>
                    {textOf(sumaryValue?.get(cellKey(record.color, key)) ?? 0)}
                  </Txt>
                </Fragment>
              )}
            </Txt>
          )
        })}
      </View>
      {!isLast && <DividerLineH />}
    </>
  )
  return (
    <View style={[styles.frame, {opacity}, containerStyle]}>
      <DataTableView {...table} item={{header, addtionValue}} renderItem={row} containerStyle={{padding: 0}} />
    </View>
  )
}

const styles = StyleSheet.create({
  frame: tableFrame,
  row: {height: list.listHeightSm, flexDirection: 'row', alignItems: 'center'},
  header: {backgroundColor: colors.primaryGroupBackgroundColor},
})
