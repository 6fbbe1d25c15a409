import {StyleSheet, View} from 'react-native'
import Svg, {Line, Text} from 'react-native-svg'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors} = DefaultTheme

export type Legend = {title: string; color: string}

/** The title of a chart, and what its colours mean. */
export const ChartHead = ({title, legends}: {title?: string; legends: readonly Legend[]}) => (
  <View style={styles.head}>
    <Txt size={15} bold role="heading" style={{flexGrow: 1}}>
      {title}
    </Txt>
    {legends.map(({title, color}) => (
      <View key={title} style={styles.legend}>
        <View style={[styles.dot, {backgroundColor: color}]} />
        <Txt size={12} color={colors.secondaryInfoColor}>
          {title}
        </Txt>
      </View>
    ))}
  </View>
)

type AxisProps = {labels: readonly number[] /** From label to label, in points. */; step: number}

const widthOfDigit = 6

/** Labels that would touch make room: every second one, or fewer. */
const everyNth = ({labels, step}: AxisProps) => {
  const widest = Math.max(...labels.map(label => String(label).length)) * widthOfDigit + 4
  return Math.max(1, Math.ceil(widest / step))
}

/** The labels of the value axis; the first stands at `x`. */
export function AxisLabels({x, ...axis}: AxisProps & {x: number}) {
  const nth = everyNth(axis)
  return (
    <Svg width="100%" height={18} aria-hidden>
      {axis.labels.map((label, place) =>
        place % nth ? null : (
          <Text
            // Labels of very small values can be alike.
            key={place}
            x={x + axis.step * place}
            y={12}
            fontSize={10}
            fontFamily="sans-serif"
            fill={colors.tertiaryInfoColor}
            textAnchor={place || x > 40 ? 'middle' : 'start'}
          >
            {label}
          </Text>
        ),
      )}
    </Svg>
  )
}

/** The dashed lines behind the rows, one for each label. */
export const AxisLines = ({labels, step, x, top = 0}: AxisProps & {x: number; top?: number}) => (
  <View style={[styles.behind, {top}]}>
    <Svg width="100%" height="100%">
      {labels.map((_, place) => (
        <Line
          key={place}
          x1={x + step * place}
          x2={x + step * place}
          y1={0}
          y2="100%"
          stroke={colors.divideLineColor}
          strokeDasharray="5 10"
        />
      ))}
    </Svg>
  </View>
)

const styles = StyleSheet.create({
  behind: {position: 'absolute', left: 0, right: 0, bottom: 0, pointerEvents: 'none'},
  head: {minHeight: 22, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 12, marginBottom: 8},
  legend: {flexDirection: 'row', alignItems: 'center', gap: 4},
  dot: {width: 6, height: 6, borderRadius: 3},
})
