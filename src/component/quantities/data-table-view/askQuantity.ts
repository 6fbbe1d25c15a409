import type {KeyboardTypeOptions} from 'react-native'
import {alertInput} from '@/component/dialogs/alert'
import {Toast} from '@/component/dialogs/toast'
import {quantityProblem} from '@/core/typedNumber'

type Options = {
  /** Which column or row is filled, below the title. */
  about: string
  /** What it holds. */
  what?: string
  keyboardType?: KeyboardTypeOptions
  /** Why a text is none, where that is another question than for most quantities. */
  problemOf?: (text: string) => string | undefined
}

/**
 * Asks for one value for a whole column or row, and hands it on as typed, also an empty one. What is no quantity is
 * refused here, unless the column holds texts.
 */
export const askQuantity = (
  onConfirm: (text: string) => void,
  {about, what = '数量', keyboardType = 'numeric', problemOf = quantityProblem}: Options,
) =>
  alertInput({
    title: `输入${what}`,
    about,
    placeholder: `请输入${what}`,
    keyboardType,
    confirmHandler(text) {
      const problem = keyboardType === 'default' ? undefined : problemOf(text)
      if (problem) Toast.show(problem)
      else onConfirm(text)
    },
  })
