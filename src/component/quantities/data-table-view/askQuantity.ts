import type {KeyboardTypeOptions} from 'react-native'
import {alertInput} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'
import {quantityProblem} from '@/core/typedNumber'

/**
 * Asks for one value for a whole column or row, and hands it on as typed, also an empty one. What is no quantity is
 * refused here, unless the column holds texts.
 */
export const askQuantity = (
  onConfirm: (text: string) => void,
  keyboardType: KeyboardTypeOptions = 'numeric',
  /** What the column holds. */
  what = '数量',
) =>
  alertInput({
    title: `输入${what}`,
    placeholder: `请输入${what}`,
    keyboardType,
    confirmHandler(text) {
      const problem = keyboardType === 'default' ? undefined : quantityProblem(text)
      if (problem) Toast.show(problem)
      else onConfirm(text)
    },
  })
