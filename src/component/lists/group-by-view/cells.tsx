import {runInAction} from 'mobx'
import {observer} from 'mobx-react-lite'
import {createContext, type ReactNode, useContext} from 'react'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {Swatch} from '@/component/basics/swatch'
import {DefaultTheme, wFactor, withFixFontSize} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {cellText} from '@/component/basics/txt/lines'
import {StepperInput} from '@/component/forms/stepper-input'
import {InputCell, ProductCell, textOf} from '@/component/quantities/data-table-view/cells'
import type {TableRow} from '@/component/quantities/data-table-view/column'
import {cellFont, figureIn, type TableScale} from '@/component/quantities/data-table-view/fit'
import {valueAtPath} from '@/core/fieldPath'
import {inGroups} from '@/core/numberUtil'
import type {GroupColumn} from './groupByViewStore'

const {colors} = DefaultTheme

export type CellHandlers = {
  onChangeText?: (text: string, index: number, key: string) => void
  onBlur?: (index: number, key: string) => void
  operHandler?: (index: number, key: string) => void
}

/** What draws a "custome" cell; for a first column it is given the group, and the place of its first row. */
export type RenderCustome = (column: GroupColumn, data: any, index: number) => ReactNode

type CellProps = {config: GroupColumn; data: TableRow; index: number}

/** Tells the owner, or else changes the row itself. */
function write({config: {key}, data, index}: CellProps, {onChangeText}: CellHandlers, text: string) {
  if (onChangeText) onChangeText(text, index, key)
  else
    runInAction(() => {
      data[key] = text
    })
}

/** How the table stands on the screen. */
export const TableScaleContext = createContext<TableScale>({scale: wFactor, textScale: 1})

/** The quantity field of a row; a 0 from the server is no quantity. */
export const GroupByViewInput = observer((props: CellProps & CellHandlers) => {
  const {config, data, index, onBlur} = props
  const {title, key, keyboardType, placeholder = '输入数量', valueTextStyle} = config
  const text = data[key] === 0 ? '' : textOf(data[key])
  const table = useContext(TableScaleContext)
  return (
    <InputCell
      label={title}
      text={text}
      keyboardType={keyboardType}
      placeholder={placeholder}
      onChangeText={text => write(props, props, text)}
      onBlur={() => onBlur?.(index, key)}
      style={[{fontSize: cellFont(config, text, 13, table).fontSize}, valueTextStyle]}
    />
  )
})

/** A fabric's colour: a swatch, and its name or number. */
export const GroupByViewFabricColor = observer(({config, data}: Pick<CellProps, 'config' | 'data'>) => {
  const {key, hexColorKey} = config
  const backgroundColor = hexColorKey ? valueAtPath(data, hexColorKey) : data.color || data.hexColor
  return (
    <View style={styles.fabricColor}>
      {!!backgroundColor && <Swatch color={backgroundColor} size={8} />}
      <Txt size={13} color={colors.secondaryInfoColor} style={[cellText(13), styles.colorName]}>
        {textOf(valueAtPath(data, key))}
      </Txt>
    </View>
  )
})

/** Where there is no room for 20×60mm or 160/80A in one line, its unit or second size goes into the next one, whole. */
const breakable = (text: string) => text.replace(/(\/|\d(?=[a-z]{1,3}$))(?=[\da-z]+$)/i, '$1\u200B')

/** What a cell shows as a text. */
export function shownIn({type, title, key}: GroupColumn, data: TableRow) {
  const value = valueAtPath(data, key)
  return type === 'oper' ? title : breakable(typeof value === 'number' ? inGroups(value) : textOf(value))
}

type GroupCellProps = CellProps & {
  handlers: {current: CellHandlers}
  renderCustome?: RenderCustome
}

export const GroupCell = observer((props: GroupCellProps) => {
  const {config, data, index, handlers, renderCustome} = props
  const {type, key, valueTextStyle} = config
  const table = useContext(TableScaleContext)
  if (type === 'custome') return renderCustome?.(config, data, index)
  if (type === 'input')
    return (
      <GroupByViewInput
        config={config}
        data={data}
        index={index}
        onChangeText={text => write(props, handlers.current, text)}
        onBlur={() => handlers.current.onBlur?.(index, key)}
      />
    )
  if (type === 'fabricColor') return <GroupByViewFabricColor config={config} data={data} />
  if (type === 'product')
    return <ProductCell pictures={valueAtPath(data, key) ?? []} code={data.code} name={data.name} />
  if (type === 'stepperinput')
    return (
      <StepperInput
        curNum={Math.trunc(Number(data[key] || 0))}
        onValueChange={value => write(props, handlers.current, String(value))}
        containerStyle={styles.stepper}
      />
    )
  const shown = shownIn(config, data)
  const text = (
    <Txt
      figures
      numberOfLines={figureIn(shown) ? 1 : undefined}
      color={colors.secondaryInfoColor}
      style={[styles.text, cellFont(config, shown, 13, table), valueTextStyle]}
    >
      {shown}
    </Txt>
  )
  if (type !== 'oper') return text
  return (
    <Press reach={8} onPress={() => handlers.current.operHandler?.(index, key)}>
      {text}
    </Press>
  )
})

const styles = StyleSheet.create({
  fabricColor: {flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 4},
  // Numbers of two or three signs: their swatches stand below each other all the same.
  colorName: {flexShrink: 1, minWidth: withFixFontSize(13) * 4.1},
  stepper: {height: 30, alignSelf: 'center'},
  text: {textAlign: 'center'},
})
