import {Platform, Text, type TextProps} from 'react-native'
import {baseFont} from '@/component/basics/txt'

const fontWeight = Platform.OS === 'ios' ? '500' : 'bold'

export const BoldText = ({style, ...rest}: TextProps) => <Text {...rest} style={[baseFont, {fontWeight}, style]} />
