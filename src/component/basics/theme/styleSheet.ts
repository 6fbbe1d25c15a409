import {type ImageStyle, StyleSheet, type TextStyle, type ViewStyle} from 'react-native'

type Style = ViewStyle | TextStyle | ImageStyle
/** Any length may be written in design units: "20rem". */
type RemStyle<S> = {[K in keyof S]: S[K] | `${number}rem`}

let rem = 1

const inPoints = (value: unknown) =>
  typeof value === 'string' && /^-?[\d.]+rem$/.test(value) ? Number.parseFloat(value) * rem : value

export const EStyleSheet = {
  /** Once, before the first screen is drawn. */
  build({$rem}: {$rem: number}) {
    rem = $rem
  },
  create<S extends Record<string, Style>>(styles: {[K in keyof S]: RemStyle<S[K]>}): S {
    const made = Object.entries(styles).map(([name, style]) => [
      name,
      Object.fromEntries(Object.entries(style).map(([key, value]) => [key, inPoints(value)])),
    ])
    return StyleSheet.create(Object.fromEntries(made) as S)
  },
}
