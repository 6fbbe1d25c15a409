import {memo, useId} from 'react'
import Svg, {Circle, Defs, LinearGradient, Path, RadialGradient, Rect, Stop} from 'react-native-svg'
import {hexOf} from './spot'

const sectors = 180
const rim = (place: number) => {
  const angle = (place * 2 * Math.PI) / sectors
  return {x: Math.cos(angle), y: Math.sin(angle)}
}

/** Each reaches below the next one, so that no seam shines through. */
const hues = Array.from({length: sectors}, (_, place) => {
  const [from, to] = [rim(place), rim(place + 2)]
  return {d: `M0 0L${from.x} ${from.y}L${to.x} ${to.y}Z`, fill: hexOf({...rim(place + 0.5), light: 1})}
})

/** All hues, white in the middle. */
export const Hues = memo(({size}: {size: number}) => {
  const white = useId()
  return (
    <Svg width={size} height={size} viewBox="-1 -1 2 2">
      <Defs>
        <RadialGradient id={white} cx={0} cy={0} r={1} gradientUnits="userSpaceOnUse">
          <Stop offset={0} stopColor="#fff" stopOpacity={1} />
          <Stop offset={1} stopColor="#fff" stopOpacity={0} />
        </RadialGradient>
      </Defs>
      {hues.map(hue => (
        <Path key={hue.d} {...hue} />
      ))}
      <Circle r={1} fill={`url(#${white})`} />
    </Svg>
  )
})

/** From black to that colour. */
export const Shades = memo(({color, width, height}: {color: string; width: number; height: number}) => {
  const shades = useId()
  return (
    <Svg width={width} height={height}>
      <Defs>
        <LinearGradient id={shades}>
          <Stop offset={0} stopColor="#000" />
          <Stop offset={1} stopColor={color} />
        </LinearGradient>
      </Defs>
      <Rect width={width} height={height} rx={height / 2} fill={`url(#${shades})`} />
    </Svg>
  )
})
