import type {KeyboardTypeOptions} from 'react-native'
import {alertInput} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'

/** Asks for one value for a whole column or row. The text is handed on as typed, also an empty one. */
export const askQuantity = (onConfirm: (text: string) => void, keyboardType: KeyboardTypeOptions = 'numeric') =>
  alertInput({title: '输入数量', placeholder: '请输入数量', keyboardType, confirmHandler: onConfirm})

/** Where only quantities from 0 on make sense; the user is told. */
export function isRefused(text: string): boolean {
  const isNegative = text.startsWith('-')
  if (isNegative) Toast.show('数量不能小于0')
  return isNegative
}
