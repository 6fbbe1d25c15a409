import {LinearGradient} from 'expo-linear-gradient'
import {StyleSheet, View} from 'react-native'
import Svg, {Circle, G, Path} from 'react-native-svg'
import {DefaultTheme, Screen, windowWidth} from '@/component/basics/theme'

const white = DefaultTheme.colors.depthBgInfoColor

const height = Math.round(Math.min(440, Math.max(330, Screen.height * 0.5)))
const shirt =
  'M62 18 L34 28 L6 62 L28 84 L42 72 L42 150 Q42 156 48 156 L122 156 Q128 156 128 150 L128 72 L142 84 L164 62 L136 28 L108 18 Q85 42 62 18 Z'

/** A shirt being sewn, in the app's warm colours. The foot is a hem that runs into the grey ground. */
export const Backdrop = () => (
  <View style={styles.backdrop} aria-hidden>
    <LinearGradient
      colors={['#FF6A3D', '#FF5A4C', '#FF8A5C']}
      locations={[0, 0.55, 1]}
      start={{x: 0, y: 0}}
      end={{x: 1, y: 1}}
      style={StyleSheet.absoluteFill}
    />
    <Svg width={windowWidth} height={height} style={StyleSheet.absoluteFill}>
      <Circle cx={-20} cy={height * 0.62} r={130} fill={white} fillOpacity={0.06} />
      <Circle cx={windowWidth - 30} cy={30} r={150} fill={white} fillOpacity={0.07} />
      <Shirt />
      <Seam />
      <Path
        d={`M0 ${height - 26} Q${windowWidth / 2} ${height + 22} ${windowWidth} ${height - 26} V${height} H0 Z`}
        fill={DefaultTheme.colors.primaryGroupBackgroundColor}
      />
    </Svg>
  </View>
)

/** At the right of the column that holds the greeting and the card, whatever the width of the window. */
const shirtX = windowWidth / 2 + Math.min(windowWidth / 2, 228) - 144
const shirtY = Math.max(36, Screen.height * 0.075)

const Shirt = () => (
  <G transform={`translate(${shirtX} ${shirtY}) rotate(8) scale(0.72)`}>
    <Path d={shirt} fill={white} fillOpacity={0.13} />
    <Path
      d={shirt}
      fill="none"
      stroke={white}
      strokeOpacity={0.55}
      strokeWidth={1.5}
      strokeDasharray="6 5"
      strokeLinejoin="round"
    />
    <Path d="M85 32 V156" stroke={white} strokeOpacity={0.35} strokeWidth={1.2} />
    {[56, 80, 104, 128].map(y => (
      <Circle key={y} cx={91} cy={y} r={2.6} fill={white} fillOpacity={0.75} />
    ))}
  </G>
)

/** The thread runs from the edge of the screen to the shirt's sleeve. */
const Seam = () => (
  <Path
    d={`M-10 ${shirtY + 60} C ${windowWidth * 0.25} ${shirtY - 50}, ${shirtX - 90} ${shirtY + 70}, ${shirtX + 4} ${shirtY + 42}`}
    fill="none"
    stroke={white}
    strokeOpacity={0.28}
    strokeWidth={1.4}
    strokeDasharray="8 6"
  />
)

const styles = StyleSheet.create({
  backdrop: {position: 'absolute', top: 0, left: 0, right: 0, height, overflow: 'hidden'},
})
