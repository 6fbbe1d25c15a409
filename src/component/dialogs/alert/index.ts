import {Keyboard, type KeyboardTypeOptions} from 'react-native'
import {DefaultTheme, withFixFontSize} from '@/component/basics/theme'
import {AlertModal, type AlertOptions} from './alertModal'
import type {Way} from './alertView'

export {AlertModal} from './alertModal'
export type {Way} from './alertView'

const textSize = (size: number) => ({fontSize: Number(withFixFontSize(size))})
const mainText = (size: number) => ({color: DefaultTheme.colors.primaryThemeColor, ...textSize(size)})

type ConfirmOptions = {
  title?: string
  cancleTitle?: string
  confirmTitle?: string
  /** What it ends or changes, by name: it stands below the question. */
  about?: string
  way?: Way
}

type InputOptions = {
  title?: string
  /** What the text is for, below the title. */
  about?: string
  placeholder?: string | number
  defaultValue?: string | number
  keyboardType?: KeyboardTypeOptions
  maxLength?: number
  confirmBtnTitle?: string
  confirmHandler?: (text: string) => unknown
  cancelHandler?: () => unknown
}

/** Tells the user something, as a rule why it failed. An empty message tells nothing: the user knows already. */
export async function alert(message?: string, way?: Way) {
  if (message)
    await AlertModal.alert({
      title: '提示信息',
      message,
      way,
      buttons: [{text: '确定'}],
      maskClosable: false,
      unique: true,
    })
}

/** Answers whether the user said yes; the handlers serve callers that don't wait. */
export function alertConfirm(
  message: string,
  onConfirm?: () => unknown,
  onCancel?: () => unknown,
  options?: ConfirmOptions,
  maskClosable = false,
) {
  Keyboard.dismiss()
  return confirm(message, {onConfirm, onCancel, options, maskClosable})
}

/** Answers which one the user has chosen, if any. */
export async function alertChoice<C extends {title: string}>(
  question: Pick<AlertOptions, 'title' | 'message' | 'about'>,
  choices: C[],
) {
  Keyboard.dismiss()
  let chosen: C | undefined
  const buttons = choices.map(choice => ({
    text: choice.title,
    onPress() {
      chosen = choice
    },
  }))
  const cancel = {text: '取消', textStyle: {color: DefaultTheme.colors.secondaryInfoColor}}
  await AlertModal.alert({...question, maskClosable: false, buttons: [...buttons, cancel]})
  return chosen
}

type Confirm = {onConfirm?: () => unknown; onCancel?: () => unknown; options?: ConfirmOptions; maskClosable?: boolean}

async function confirm(message: string, {onConfirm, onCancel, options, maskClosable = false}: Confirm) {
  let isConfirmed = false
  await AlertModal.alert({
    title: options?.title || '提示',
    message,
    about: options?.about,
    way: options?.way,
    maskClosable,
    buttons: [
      {text: options?.cancleTitle || '取消', onPress: onCancel},
      {
        text: options?.confirmTitle || '确定',
        textStyle: mainText(16),
        onPress() {
          isConfirmed = true
          return onConfirm?.()
        },
      },
    ],
  })
  return isConfirmed
}

async function input(options: InputOptions, maxLength: number, buttonSize: number) {
  let answer: string | undefined
  await AlertModal.alertInput({
    title: options.title,
    about: options.about,
    placeholder: String(options.placeholder || '请输入...'),
    defaultInputValue: String(options.defaultValue || ''),
    keyboardType: options.keyboardType,
    maxLength: options.maxLength || maxLength,
    maskClosable: false,
    buttons: [
      {text: '取消', textStyle: textSize(buttonSize), onPress: options.cancelHandler},
      {
        text: options.confirmBtnTitle || '确定',
        textStyle: mainText(buttonSize),
        onPress(text = '') {
          answer = text
          return options.confirmHandler?.(text)
        },
      },
    ],
  })
  return answer
}

/** Answers the text, or undefined when the user cancels. */
export const alertInput = (options: InputOptions) => input(options, 100, 14)

/** The second set: its `alert` also says an empty message, and its buttons can be replaced. */
export const alertUtil = {
  alert: (message?: string, onOk?: () => unknown, options?: AlertOptions) =>
    AlertModal.alert({
      title: '提示',
      message,
      maskClosable: false,
      buttons: [{text: '确定', textStyle: mainText(16), onPress: onOk}],
      ...options,
    }),
  alertConfirm: (message: string, onConfirm?: () => unknown, onCancel?: () => unknown, options?: ConfirmOptions) =>
    confirm(message, {onConfirm, onCancel, options}),
  alertInput: (options: InputOptions) => input(options, 500, 16),
}

export const alertWithTitle = (title: string, message?: string, onOk?: () => unknown) =>
  alertUtil.alert(message, onOk, {title})
