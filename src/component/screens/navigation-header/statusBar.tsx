import {useIsFocused} from '@react-navigation/native'
import {Platform, StatusBar, type StatusBarProps} from 'react-native'

/** Each screen has its own status bar; the one of the screen in front counts. */
export function FocusAwareStatusBar(props: StatusBarProps) {
  const isFocused = useIsFocused()
  return isFocused && Platform.OS !== 'web' ? <StatusBar {...props} /> : null
}

export const StatusBarLight = (props: StatusBarProps) => <FocusAwareStatusBar barStyle="light-content" {...props} />
export const StatusBarDark = (props: StatusBarProps) => <FocusAwareStatusBar barStyle="dark-content" {...props} />
