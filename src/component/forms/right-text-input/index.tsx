import type {Ref} from 'react'
import type {TextInputInstance, TextInputProps} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Input} from '@/component/forms/input'

type Props = TextInputProps & {inputRef?: Ref<TextInputInstance>}

/** The value side of form rows and quantity cells: what is typed ends at the right. */
export const RightTextInput = ({inputRef, style, ...rest}: Props) => (
  <Input
    placeholderTextColor={DefaultTheme.colors.textEditableColor}
    {...rest}
    ref={inputRef}
    style={[{textAlign: 'right'}, style]}
  />
)
