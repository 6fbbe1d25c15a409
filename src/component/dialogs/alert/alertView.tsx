import {type ReactNode, useState} from 'react'
import {
  type KeyboardTypeOptions,
  Platform,
  Pressable,
  ScrollView,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewInstance,
  type ViewStyle,
} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {balanced} from '@/component/basics/txt/lines'
import {Input} from '@/component/forms/input'

const {colors, border, radius} = DefaultTheme

export type AlertButton = {
  text?: string
  textStyle?: StyleProp<TextStyle>
  buttonContainerStyle?: StyleProp<ViewStyle>
  /** Runs when the dialog has gone. In an input dialog it is given the text. */
  onPress?: (text?: string) => unknown
}

/** To what a question is about: it is there again when the user is back, unless the way `ends` it. */
export type Way = {title: string; open: () => void; ends?: boolean}

export type AlertProps = {
  title?: string
  titleStyle?: StyleProp<TextStyle>
  message?: string
  messageStyle?: StyleProp<TextStyle>
  /** Which record the question is about, below it. */
  about?: string
  way?: Way
  placeholder?: string
  defaultInputValue?: string
  textInputStyle?: StyleProp<TextStyle>
  keyboardType?: KeyboardTypeOptions
  maxLength?: number
  selectionColor?: string
  buttons?: AlertButton[]
  /** Takes the place of the input, or of nothing. */
  renderContent?: () => ReactNode
}

type Props = AlertProps & {alertType: 'default' | 'input'; onChoose: (button: AlertButton, text?: string) => void}

export function AlertView({alertType, onChoose, ...alert}: Props) {
  const {title = '提示', message, buttons = [{text: '确定'}], way, renderContent} = alert
  const isInput = alertType === 'input'
  const [text, setText] = useState(alert.defaultInputValue ?? '')
  const choose = (button: AlertButton) => onChoose(button, isInput ? text : undefined)
  const isRow = buttons.length === 2
  const main = buttons.at(-1)
  return (
    <View role="alertdialog" aria-label={title} style={styles.box}>
      {!!title && (
        <Txt size={17} bold style={[{textAlign: 'center'}, alert.titleStyle]}>
          {title}
        </Txt>
      )}
      {!!message && (
        <ScrollView style={styles.message} bounces={false}>
          <Txt color={colors.secondaryInfoColor} style={[styles.text, alert.messageStyle]}>
            {message}
          </Txt>
        </ScrollView>
      )}
      {!!alert.about && (
        <Txt bold figures style={[styles.text, styles.about]}>
          {alert.about}
        </Txt>
      )}
      {way && (
        <View style={styles.about}>
          <TextButton title={way.title} onPress={way.ends ? () => choose({onPress: way.open}) : way.open} />
        </View>
      )}
      {renderContent?.() ??
        (isInput && (
          <Input
            autoFocus
            selectTextOnFocus
            aria-label={title}
            placeholder={alert.placeholder}
            keyboardType={alert.keyboardType}
            maxLength={alert.maxLength ?? 20}
            selectionColor={alert.selectionColor}
            value={text}
            onChangeText={setText}
            onSubmitEditing={() => main && choose(main)}
            style={[styles.input, alert.textInputStyle]}
          />
        ))}
      <ScrollView bounces={false} style={styles.buttons} contentContainerStyle={isRow && {flexDirection: 'row'}}>
        {buttons.map((button, place) => (
          <Pressable
            key={place}
            ref={buttons.length === 1 && !isInput ? takeFocus : undefined}
            role="button"
            onPress={() => choose(button)}
            style={({pressed}) => [
              styles.button,
              isRow && {flex: 1},
              place > 0 && (isRow ? styles.besides : styles.below),
              pressed && {backgroundColor: colors.primaryGroupBackgroundColor},
              button.buttonContainerStyle,
            ]}
          >
            <OneLine
              size={16}
              bold={!isRow || button === main}
              color={isRow && button !== main ? colors.secondaryInfoColor : colors.primaryThemeColor}
              style={button.textStyle}
            >
              {button.text}
            </OneLine>
          </Pressable>
        ))}
      </ScrollView>
    </View>
  )
}

/** Who reads a message with a keyboard at hand closes it by Enter; a question waits for a choice. */
const takeFocus = (button: ViewInstance | null) => {
  if (Platform.OS === 'web') button?.focus()
}

const styles = StyleSheet.create({
  text: {textAlign: 'center', ...balanced},
  box: {
    width: 295,
    maxHeight: '94%',
    paddingTop: 20,
    overflow: 'hidden',
    borderRadius: radius.radiusCard,
    backgroundColor: colors.primaryBackgroundColor,
  },
  message: {flexGrow: 0, maxHeight: Math.max(80, Screen.height - 300), marginTop: 8, marginHorizontal: 20},
  about: {marginTop: 8, marginHorizontal: 20},
  input: {
    height: 40,
    marginTop: 16,
    marginHorizontal: 20,
    paddingHorizontal: 12,
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  buttons: {flexGrow: 0, marginTop: 20, borderTopWidth: border.borderWidth, borderTopColor: colors.divideLineColor},
  button: {minHeight: 48, alignItems: 'center', justifyContent: 'center'},
  besides: {borderLeftWidth: border.borderWidth, borderLeftColor: colors.divideLineColor},
  below: {borderTopWidth: border.borderWidth, borderTopColor: colors.divideLineColor},
})
