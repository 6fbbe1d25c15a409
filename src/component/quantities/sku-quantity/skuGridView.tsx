import {type StyleProp, View, type ViewStyle} from 'react-native'
import {DefaultTheme, withFixFontSize} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {balanced} from '@/component/basics/txt/lines'
import {type DataTableColumn, DataTableView, type TableRow} from '@/component/quantities/data-table-view'
import {textOf} from '@/component/quantities/data-table-view/cells'
import {widthScale} from '@/component/quantities/data-table-view/column'
import {tableFrame} from '@/component/quantities/data-table-view/frame'
import {cellKey} from '@/core/cell'
import {useTextScale} from '@/platform/text-scale'

const {colors} = DefaultTheme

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
export function SkuGridView({header, isSumary, sumaryValue, addtionValue, opacity = 1, ...props}: Props) {
  const {containerStyle, ...table} = props
  const scale = widthScale(props.widthByScreen)
  const columns = header.map((column, place): DataTableColumn => {
    if (!place) return {...column, isStill: true, textStyle: centred, valueTextStyle: nameStyle}
    const second = ({color}: TableRow) => (isSumary ? (sumaryValue?.get(cellKey(color, column.key)) ?? 0) : undefined)
    return {
      ...column,
      textStyle: centred,
      cell: row => <Quantity num={row[column.key]} second={second(row)} width={column.width * scale} />,
    }
  })
  return (
    <View style={[tableFrame, {opacity}, containerStyle]}>
      <DataTableView {...table} isGrid item={{header: columns, addtionValue}} containerStyle={{padding: 0}} />
    </View>
  )
}

/** As "40/12", the second one in red. On one day more may have been taken back than was given. */
function Quantity({num, second, width}: {num?: string; second: unknown; width: number}) {
  const textScale = useTextScale()
  if (!Number.parseInt(num || '0', 10)) return null
  const behind = second === undefined ? '' : `/${textOf(second)}`
  const fontSize = Math.min(withFixFontSize(13), (width - 4) / textScale / (0.57 * `${num}${behind}`.length))
  return (
    <Txt figures numberOfLines={1} style={[centred, {fontSize}]}>
      {num}
      {!!behind && (
        <>
          /
          <Txt figures color={colors.redColor} style={{fontSize}}>
            {textOf(second)}
          </Txt>
        </>
      )}
    </Txt>
  )
}

const centred = {textAlign: 'center'} as const
const nameStyle = {...balanced, fontSize: DefaultTheme.fonts.sizeS, color: colors.secondaryInfoColor}
