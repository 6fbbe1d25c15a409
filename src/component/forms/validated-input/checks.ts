import type {FormKeyboard} from '@/component/forms/form-store'
import {numberUtil} from '@/core/numberUtil'
import {noNumber, plainNumber} from '@/core/typedNumber'
import {isNumberKeyboard} from '@/core/typedSigns'

export enum InputValidatorType {
  money = 1,
  int = 2,
  /** Digits that are no number, such as those of a bank card: neither checked nor tidied. */
  numString = 3,
  zeroToOne = 4,
}

type Problem = {errorMsg?: string; value?: string}
/** Answers what is wrong with a text, or nothing. */
export type Validator = (text: string) => Problem | undefined

const {isNumber} = numberUtil
const wrong = {errorMsg: noNumber}

export const moneyAmount: Validator = text => (isNumber(text) ? undefined : wrong)

export const notNegative: Validator = text =>
  moneyAmount(text) ?? (Number(text) < 0 ? {errorMsg: '不能小于0'} : undefined)

export const int: Validator = text => moneyAmount(text) ?? (text.includes('.') ? {errorMsg: '请输入整数'} : undefined)

export const zeroToOne: Validator = text =>
  moneyAmount(text) ?? (Number(text) < 0 || Number(text) > 1 ? {errorMsg: '请输入0-1之间的数字'} : undefined)

const builtIn: Partial<Record<InputValidatorType, Validator>> = {
  [InputValidatorType.money]: moneyAmount,
  [InputValidatorType.int]: int,
  [InputValidatorType.zeroToOne]: zeroToOne,
}

export type Rules = {
  keyboardType?: FormKeyboard
  validatorType?: InputValidatorType
  /** Takes the place of the built-in check. */
  validator?: Validator | null
}

export function problemOf(text: string, {validator, validatorType}: Rules) {
  const check = validator ?? (validatorType && builtIn[validatorType])
  return check?.(text)?.errorMsg
}

export const holdsNumber = ({keyboardType, validatorType}: Rules) =>
  validatorType !== InputValidatorType.numString && isNumberKeyboard(keyboardType)

/** Why a text can't be saved. A computer's keyboard also writes letters where a phone offers digits only. */
export const refusalOf = (text: string, rules: Rules) =>
  problemOf(text, rules) ?? (holdsNumber(rules) ? moneyAmount(text)?.errorMsg : undefined)

/** What becomes of a typed text when the field is left: 01.50 is 1.5. What is no number stays to be seen, and is refused. */
export function tidied(text: string, rules: Rules) {
  const number = holdsNumber(rules) ? plainNumber(text) : undefined
  if (number === undefined) return text
  const {validatorType, validator} = rules
  return (validatorType === InputValidatorType.zeroToOne && validator?.(number)?.value) || number
}
