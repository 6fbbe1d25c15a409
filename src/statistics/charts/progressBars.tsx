import {useId} from 'react'
import Svg, {Defs, Ellipse, LinearGradient, Rect, Stop} from 'react-native-svg'

const height = 12
const capWidth = 2

const Cap = ({x, color}: {x: number; color: string}) => (
  <Ellipse cx={x} cy={height / 2} rx={capWidth} ry={height / 2} fill={color} />
)

type Props = {/** The whole in points, and what of it is done. */ whole: number; done: number; colors: [string, string]}

/** What was given out as a light bar, and over it what came back of it. */
export function ProgressBars({whole, done, colors: [wholeColor, doneColor]}: Props) {
  // An id counts in the whole page: one in a hidden tab would blank the bars of the visible one.
  const id = useId()
  return (
    <Svg width={Math.max(whole, done) + capWidth + 1} height={height}>
      {whole > 0 && (
        <>
          <Rect x={capWidth} width={Math.max(0, whole - capWidth)} height={height} fill="#FFE2CC" />
          <Cap x={capWidth} color="#FFC598" />
          <Cap x={whole} color={wholeColor} />
        </>
      )}
      {done > 0 && (
        <>
          <Defs>
            <LinearGradient id={id}>
              <Stop offset="0" stopColor={doneColor} stopOpacity={0.25} />
              <Stop offset="1" stopColor={doneColor} />
            </LinearGradient>
          </Defs>
          <Rect width={done} height={height} fill={`url(#${id})`} />
          <Cap x={done} color="#FFBC87" />
        </>
      )}
    </Svg>
  )
}
