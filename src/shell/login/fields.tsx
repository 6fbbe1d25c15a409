import CircleX from 'lucide-react-native/icons/circle-x'
import Eye from 'lucide-react-native/icons/eye'
import EyeOff from 'lucide-react-native/icons/eye-off'
import {observer} from 'mobx-react-lite'
import {type ReactNode, type Ref, type RefObject, useState} from 'react'
import {StyleSheet, type TextInputInstance, type TextInputProps, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {Input} from '@/component/forms/input'
import {useLocalStore} from '@/core/inject'
import {useKeptCaret} from './keptCaret'
import type {LoginStore} from './loginStore'
import {mobileFormat} from './mobile'
import {requestCode} from './signIn'

const {colors} = DefaultTheme

type SecretProps = {inputRef: RefObject<TextInputInstance | null>; onSubmit: () => void}

export const MobileField = observer(({onSubmit}: {onSubmit: () => void}) => {
  const {mobile, change} = useLocalStore<LoginStore>()
  const {input, keepCaret} = useKeptCaret()
  function clear() {
    change({mobile: ''})
    input.current?.focus()
  }
  return (
    <Field
      label="手机号"
      placeholder="请输入您的手机号"
      ref={input}
      inputMode="tel"
      autoComplete="tel"
      enterKeyHint="next"
      submitBehavior="submit"
      value={mobile}
      onChangeText={text => {
        keepCaret()
        change({mobile: mobileFormat(text)})
      }}
      onSubmitEditing={onSubmit}
    >
      {!!mobile && (
        <Press style={styles.button} label="清除手机号" onPress={clear}>
          <CircleX size={17} strokeWidth={1.75} color={colors.placeholderColor} />
        </Press>
      )}
    </Field>
  )
})

export const CodeField = observer(({inputRef, onSubmit}: SecretProps) => {
  const {verifyCode, change} = useLocalStore<LoginStore>()
  return (
    <Field
      label="验证码"
      placeholder="请输入验证码"
      ref={inputRef}
      inputMode="numeric"
      autoComplete="one-time-code"
      enterKeyHint="go"
      value={verifyCode}
      onChangeText={text => change({verifyCode: text})}
      onSubmitEditing={onSubmit}
    >
      <CodeButton onSent={() => inputRef.current?.focus()} />
    </Field>
  )
})

const CodeButton = observer(({onSent}: {onSent: () => void}) => {
  const store = useLocalStore<LoginStore>()
  const {reSendSeconds} = store
  const waits = reSendSeconds > 0
  return (
    <PrimaryButton
      title={waits ? `重新获取${reSendSeconds}秒` : '发送验证码'}
      disabled={waits}
      onPress={async () => {
        await requestCode(store)
        if (store.reSendSeconds > 0) onSent()
      }}
      containerStyle={[styles.code, waits && {width: 100, backgroundColor: colors.textEditableColor}]}
      textStyle={styles.codeText}
    />
  )
})

export const PasswordField = observer(({inputRef, onSubmit}: SecretProps) => {
  const {pwd, passwordIsSecure, change} = useLocalStore<LoginStore>()
  const Icon = passwordIsSecure ? EyeOff : Eye
  return (
    <Field
      label="密码"
      placeholder="请输入密码"
      ref={inputRef}
      secureTextEntry={passwordIsSecure}
      autoCapitalize="none"
      autoCorrect={false}
      autoComplete="current-password"
      enterKeyHint="go"
      value={pwd}
      onChangeText={text => change({pwd: text})}
      onSubmitEditing={onSubmit}
    >
      <Press
        style={styles.button}
        label={passwordIsSecure ? '显示密码' : '隐藏密码'}
        onPress={() => change({passwordIsSecure: !passwordIsSecure})}
      >
        <Icon size={20} strokeWidth={1.75} color={colors.tertiaryInfoColor} />
      </Press>
    </Field>
  )
})

type FieldProps = TextInputProps & {label: string; ref?: Ref<TextInputInstance>; children?: ReactNode}

function Field({label, children, ...input}: FieldProps) {
  const [isFocused, setFocused] = useState(false)
  return (
    <View style={{gap: 6}}>
      <Txt size={13} color={colors.secondaryInfoColor}>
        {label}
      </Txt>
      <View style={[styles.field, isFocused && styles.focused]}>
        <Input
          aria-label={label}
          {...input}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={styles.input}
        />
        {children}
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  field: {
    height: 48,
    flexDirection: 'row',
    alignItems: 'center',
    paddingLeft: 14,
    borderWidth: 1,
    borderRadius: 12,
    borderColor: colors.primaryGroupBackgroundColor,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  focused: {borderColor: colors.yellowColor, backgroundColor: colors.primaryBackgroundColor},
  input: {flex: 1, height: 46, fontSize: 16},
  button: {width: 44, height: 46, alignItems: 'center', justifyContent: 'center'},
  code: {width: 90, height: 32, marginRight: 8, paddingHorizontal: 0, borderRadius: 16},
  codeText: {fontSize: 13, fontWeight: '400'},
})
