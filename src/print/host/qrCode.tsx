import Svg, {Path} from 'react-native-svg'
import {qrModules} from '@/core/codes'

export function QrCode({text, size}: {text: string; size: number}) {
  const {width, height, isDark} = qrModules(text)
  const fields = Array.from({length: width * height}, (_, i) => [i % width, Math.floor(i / width)] as const)
  const path = fields.flatMap(([x, y]) => (isDark(x, y) ? `M${x} ${y}h1v1h-1z` : [])).join('')
  return (
    <Svg width={size} height={size} viewBox={`0 0 ${width} ${height}`} role="img" aria-label="二维码">
      <Path d={path} fill="#000" />
    </Svg>
  )
}
