import {FocusedInputEvents, KeyboardController} from 'react-native-keyboard-controller'

let isLast = false
FocusedInputEvents.addListener('focusDidSet', ({current, count}) => {
  isLast = current === count - 1
})

/** Means something in a browser only: a phone's keyboard goes from field to field. */
export const entersDown = {}

/** Moves the focus to the next field of the screen; after the last one the keyboard goes. */
export function focusNextField() {
  if (isLast) KeyboardController.dismiss()
  else KeyboardController.setFocusTo('next')
}
