import Svg, {Circle, ClipPath, Defs, G, Path, Rect} from 'react-native-svg'
import {DefaultTheme} from '@/component/basics/theme'

const white = DefaultTheme.colors.depthBgInfoColor

const size = 48

/** A folded length of checked cloth. */
const Cloth = () => (
  <G>
    <Rect x={8} y={10} width={32} height={28} rx={4} fill="#FF8A5C" />
    <Path
      d="M16 10 V38 M24 10 V38 M32 10 V38 M8 18 H40 M8 26 H40"
      stroke={white}
      strokeOpacity={0.45}
      strokeWidth={2}
    />
    <Path d="M8 31 H40 V34 a4 4 0 0 1 -4 4 H12 a4 4 0 0 1 -4 -4 Z" fill="#EF5756" />
    <Path d="M11 34.5 H37" stroke={white} strokeOpacity={0.7} strokeWidth={1.2} strokeDasharray="3 2.5" />
  </G>
)

/** A ball of wool with its loose end. */
const Yarn = () => (
  <G>
    <Defs>
      <ClipPath id="ball">
        <Circle cx={23} cy={22} r={15} />
      </ClipPath>
    </Defs>
    <Path d="M30 34 C 33 42, 38 41, 42 37" fill="none" stroke="#F0A03C" strokeWidth={2.2} strokeLinecap="round" />
    <Circle cx={23} cy={22} r={15} fill="#FFB454" />
    <G clipPath="url(#ball)" fill="none" stroke={white} strokeOpacity={0.65} strokeWidth={1.8}>
      <Path d="M6 16 Q22 6 40 18 M6 22 Q22 12 40 24 M6 28 Q22 18 40 30" />
      <Path d="M14 38 Q18 28 12 22 M21 40 Q27 30 20 20" />
    </G>
  </G>
)

export const ClothPicture = () => (
  <Svg width={size} height={size}>
    <Cloth />
  </Svg>
)

export const YarnPicture = () => (
  <Svg width={size} height={size}>
    <Yarn />
  </Svg>
)

export const ClothYarnPicture = () => (
  <Svg width={size} height={size}>
    <G transform="translate(-4 -4) scale(0.8)">
      <Cloth />
    </G>
    <G transform="translate(15 15) scale(0.72)">
      <Yarn />
    </G>
  </Svg>
)
