import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {KeyboardAvoidingView} from 'react-native-keyboard-controller'

/** Places what floats in the part of the window that the keyboard leaves free. */
export const AboveKeyboard = ({children}: {children: ReactNode}) => (
  <KeyboardAvoidingView behavior="padding" style={[StyleSheet.absoluteFill, styles.letThrough]}>
    <View style={[{flex: 1}, styles.letThrough]}>{children}</View>
  </KeyboardAvoidingView>
)

const styles = StyleSheet.create({letThrough: {pointerEvents: 'box-none'}})
