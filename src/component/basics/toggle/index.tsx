import {Switch, type SwitchProps} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'

const {colors, chosen} = DefaultTheme

/** A switch in the app's colours. */
export const Toggle = (props: SwitchProps) => (
  <Switch
    trackColor={{true: chosen.fill, false: colors.grayColor}}
    thumbColor={colors.primaryBackgroundColor}
    // react-native-web has a colour of its own for the thumb of a switch that is on.
    {...{activeThumbColor: colors.primaryBackgroundColor}}
    {...props}
  />
)
