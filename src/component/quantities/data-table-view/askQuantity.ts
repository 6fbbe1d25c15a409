import type {KeyboardTypeOptions} from 'react-native'
import {alertInput} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'
import {quantityProblem} from '@/core/typedNumber'

/**
 * Asks for one value for a whole column or row, and hands it on as typed, also an empty one. What is no quantity is
 * refused here, unless the column holds texts.
 */
export const askQuantity = (onConfirm: (text: string) => void, keyboardType: KeyboardTypeOptions = 'numeric') =>
  alertInput({
    title: '输入数量',
    placeholder: '请输入数量',
    keyboardType,
    confirmHandler(text) {
      const problem = keyboardType === 'default' ? undefined : quantityProblem(text)
      if (problem) Toast.show(problem)
      else onConfirm(text)
    },
  })
