import {StyleSheet, View} from 'react-native'
import Svg, {Path} from 'react-native-svg'

const width = 220
const height = 210

const corners = [
  {x: 0, y: 0, turn: 0},
  {x: width, y: 0, turn: 90},
  {x: width, y: height, turn: 180},
  {x: 0, y: height, turn: 270},
]

/** Where to hold the code; it takes the colour of the answer. */
export const Aim = ({color}: {color: string}) => (
  <View style={styles.middle}>
    <Svg width={width} height="100%" viewBox={`0 0 ${width} ${height}`} style={{maxHeight: height}}>
      {corners.map(({x, y, turn}) => (
        <Path
          key={turn}
          d="M1.5 26 V8 a6.5 6.5 0 0 1 6.5 -6.5 h18"
          transform={`translate(${x} ${y}) rotate(${turn})`}
          fill="none"
          stroke={color}
          strokeWidth={3}
          strokeLinecap="round"
        />
      ))}
    </Svg>
  </View>
)

const styles = StyleSheet.create({
  middle: {
    flex: 1,
    minHeight: 0,
    paddingVertical: 6,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
})
