/*
 * Draws the small pictures of the printer screens as SVG: one for each of four scenes, and one of
 * a printer's underside. The scene drawings are bare groups without a canvas; `ScenePicture` picks
 * one and puts it on a canvas of 56 by 56, to which their coordinates are fitted.
 */
import Svg, {Circle, G, Path, Rect} from 'react-native-svg'
import {DefaultTheme} from '@/component/basics/theme'

const white = DefaultTheme.colors.depthBgInfoColor

const ink = '#4E5969'
/**
 * Starts at the upper left corner (x, y) and draws eight bars as closed shapes to be filled. Those
 * at index 0, 3 and 6 are 2 wide, the others 1. `bars(17, 19, 13)` begins with M17 19h2v13h-2z and
 * ends with a bar from 37 to 38, so the whole is 21 wide at any height.
 */
const bars = (x: number, y: number, height: number) =>
  [0, 3, 5, 9, 11, 15, 18, 20]
    .map((shift, i) => `M${x + shift} ${y}h${i % 3 ? 1 : 2}v${height}h-${i % 3 ? 1 : 2}z`)
    .join('')

/** A bill, torn off at its lower edge. */
const Bill = () => (
  <G>
    <Path d="M14 6H42V48l-4-3-4 3-3-3-3 3-3-3-3 3-4-3-4 3Z" fill={white} stroke={ink} strokeWidth={1.5} />
    <Path d="M19 14H37M19 20H37M19 26H30M19 36H37" stroke={ink} strokeWidth={1.5} />
    <Path d="M33 26h4" stroke="#FF5B3A" strokeWidth={2} />
  </G>
)

/** A label with its code. */
const Barcode = () => (
  <G>
    <Rect x={6} y={13} width={44} height={30} rx={3} fill={white} stroke={ink} strokeWidth={1.5} />
    <Path d={bars(17, 19, 13)} fill={ink} />
    <Path d="M17 37H39" stroke="#FF5B3A" strokeWidth={2} />
  </G>
)

/** A parcel with its strap and its address. */
const Parcel = () => (
  <G>
    <Path d="M8 18 28 9 48 18V39L28 48 8 39Z" fill="#F5D6A8" stroke={ink} strokeWidth={1.5} />
    <Path d="M8 18 28 27 48 18M28 27V48" fill="none" stroke={ink} strokeWidth={1.5} />
    <Path d="M18 13.5 38 22.5V29" fill="none" stroke="#FF5B3A" strokeWidth={2.5} />
    <Path d="M12 27 22 31.5V38L12 33.5Z" fill={white} />
  </G>
)

/** A carton with the label on its front. */
const Carton = () => (
  <G>
    <Rect x={8} y={17} width={40} height={29} fill="#F5D6A8" stroke={ink} strokeWidth={1.5} />
    <Path d="M8 17 13 9H43L48 17M28 9V17" fill="none" stroke={ink} strokeWidth={1.5} />
    <Rect x={15} y={23} width={26} height={17} fill={white} stroke="#FF5B3A" strokeWidth={1.5} />
    <Path d={bars(17, 27, 9)} fill={ink} />
  </G>
)

/**
 * The keys are scene types as the device record holds them, so a new scene needs its entry here.
 */
const scenes: Record<string, () => React.ReactNode> = {'1': Bill, '2': Barcode, '3': Parcel, '4': Carton}

/** What a printer prints, by its scene. */
export function ScenePicture({scene}: {scene: string}) {
  // May be undefined for an unknown scene, although the type of `scenes` doesn't say so. The empty
  // canvas still takes its space, which keeps a row in line.
  const Picture = scenes[scene]
  return (
    <Svg width={56} height={56} aria-hidden>
      {Picture && <Picture />}
    </Svg>
  )
}

/** A printer from below, where its number stands. */
export const NumberPicture = () => (
  <Svg width={200} height={110} role="img" aria-label="打印机底部的标签">
    <Rect x={30} y={10} width={140} height={90} rx={14} fill="#E5E8EF" stroke={ink} strokeWidth={1.5} />
    {[44, 156].flatMap(x => [24, 86].map(y => <Circle key={`${x} ${y}`} cx={x} cy={y} r={5} fill={ink} />))}
    <Rect x={64} y={32} width={72} height={46} rx={3} fill={white} stroke={ink} />
    <Path d={bars(74, 38, 14)} fill={ink} />
    <Path d="M74 60H126" stroke="#FF5B3A" strokeWidth={4} />
    <Path d="M74 69H110" stroke={ink} strokeWidth={1.5} />
  </Svg>
)
