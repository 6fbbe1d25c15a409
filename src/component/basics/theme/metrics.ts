import {Dimensions, PixelRatio, Platform, StyleSheet, useWindowDimensions} from 'react-native'
import {hasMouse} from '@/platform/mouse'

const leastPad = 700

/** A phone is measured as if it stood upright, however it lies: what follows from that holds once it is turned, too. */
function measure() {
  const [window, screen] = [Dimensions.get('window'), Dimensions.get('screen')]
  const [width, height] = [Math.min(screen.width, screen.height), Math.max(screen.width, screen.height)]
  return !hasMouse && width < leastPad && window.width > window.height ? {width, height} : window
}

const window = measure()
export const windowWidth = window.width

/** A page fills a tablet. In a computer's wider window it stands in the middle, so that the eye finds along its rows. */
export const widestPage = windowWidth > 1024 ? 900 : 1024

/** How wide the page is now: a phone is folded, a window split. Whatever is measured by the page asks here. */
export const usePageWidth = () => Math.min(useWindowDimensions().width, widestPage)

/** The page as it was at start, from which sizes of texts and distances come. Everything is designed for 375 x 667. */
export const Screen = {...window, width: Math.min(windowWidth, widestPage)}
export const wFactor = Screen.width / 375
export const hFactor = Screen.height / 667

const isPhoneX = () => Platform.OS === 'ios' && !Platform.isPad && Math.max(Screen.width, Screen.height) >= 812
/** A tablet or a wide window. */
const isPadSize = () => Screen.width >= leastPad
/** Whether the page has room for as many beside each other as on a tablet. */
export const useIsWide = () => usePageWidth() >= leastPad

/** A tablet draws everything at 1.5 times the design size, not stretched to its width. */
let usedRem = isPadSize() ? 1.5 : wFactor

export const layoutMetrics = {
  isPhoneX,
  navBarH: () => (isPhoneX() ? 88 : Platform.OS === 'android' ? 50 : 64),
  tabBarH: () => (isPhoneX() ? 84 : 44),
  isPadSize,
  remValue: () => wFactor,
  saveUsedRemValue(rem: number) {
    usedRem = rem
  },
  getUsedRemValue: () => usedRem,
  withRemUnitFixPad: (units: number) => (units < 0 ? units : `${units}rem`),
}

/** Design units in points. */
export const r = (units: number) => units * usedRem

/** The thinnest line the screen can draw. StyleSheet.hairlineWidth is a whole point in a browser. */
export const hairline = Platform.OS === 'web' ? 1 / PixelRatio.get() : StyleSheet.hairlineWidth
