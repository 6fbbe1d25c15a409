import {observer} from 'mobx-react-lite'
import {useRef} from 'react'
import {StyleSheet, type TextInputInstance, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, usePageWidth} from '@/component/basics/theme'
import {useReading} from '@/component/screens/screen/useReading'
import {useLocalStore} from '@/core/inject'
import {Consent} from './consent'
import {CodeField, MobileField, PasswordField} from './fields'
import type {LoginStore} from './loginStore'
import {ModeTabs} from './modeTabs'
import {signIn} from './signIn'

const {colors} = DefaultTheme

export const LoginCard = observer(() => {
  const store = useLocalStore<LoginStore>()
  const width = Math.min(usePageWidth() - 32, 424)
  const secret = useRef<TextInputInstance>(null)
  const wait = useReading()
  const submit = () => signIn(store, wait)
  const Secret = store.loginByPhone ? CodeField : PasswordField
  return (
    <View style={{width}}>
      <ModeTabs width={width} />
      <View style={styles.body}>
        <MobileField onSubmit={() => secret.current?.focus()} />
        <Secret inputRef={secret} onSubmit={submit} />
        <PrimaryButton
          title="登录"
          disabled={!store.canLogin}
          onPress={submit}
          containerStyle={[styles.button, !store.canLogin && {backgroundColor: colors.textEditableColor}]}
        />
        <Consent />
      </View>
    </View>
  )
})

const styles = StyleSheet.create({
  body: {
    paddingTop: 12,
    paddingBottom: 20,
    paddingHorizontal: 20,
    gap: 16,
    borderBottomLeftRadius: 16,
    borderBottomRightRadius: 16,
    backgroundColor: colors.primaryBackgroundColor,
  },
  button: {height: 48, marginTop: 8, borderRadius: 24},
})
