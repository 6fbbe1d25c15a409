import type {NativeStackNavigationOptions} from '@react-navigation/native-stack'

/** Every screen draws its own header, comes from the right and can be pushed back by a swipe. */
export const pushed: NativeStackNavigationOptions = {
  headerShown: false,
  animation: 'slide_from_right',
  gestureEnabled: true,
}
