import type {Ref} from 'react'
import type {TextInputInstance} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Input, type InputProps} from '@/component/forms/input'

type Props = InputProps & {inputRef?: Ref<TextInputInstance>}

/** The value side of form rows and quantity cells: what is typed ends at the right. */
export const RightTextInput = ({inputRef, style, ...rest}: Props) => (
  <Input
    placeholderTextColor={DefaultTheme.colors.textEditableColor}
    {...rest}
    ref={inputRef}
    style={[{textAlign: 'right'}, style]}
  />
)
