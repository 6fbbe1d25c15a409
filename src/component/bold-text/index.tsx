import {Platform, Text, type TextProps} from 'react-native'

const fontWeight = Platform.OS === 'ios' ? '500' : 'bold'

export const BoldText = ({style, ...rest}: TextProps) => <Text {...rest} style={[{fontWeight}, style]} />
