import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {FormCards} from '@/component/forms/form-edit-view'
import {useLoading} from '@/component/screens/screen/useLoading'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {type Opening, ProviderFormStore} from './providerFormStore'

const {colors} = DefaultTheme

type Props = Pick<Opening, 'providerListType' | 'processItem'> & {
  /** Given the new record when it is saved; closes the sheet. */
  completionHandler: (record: {id: string; name: string}) => void
  onClose?: () => void
}

/** Adds a partner on the spot, in a sheet. */
const ProviderForm = observer(({completionHandler, onClose, ...opening}: Props) => {
  const store = useLocalStore<ProviderFormStore>()
  useState(() => store.setUp(opening))
  const {failure} = useLoading(store.open)
  const title = `新增${store.kind.noun}`

  async function save() {
    Keyboard.dismiss()
    store.setSaving(true)
    const saved = await busy(store.save, {success: '保存成功'})
    if (saved) completionHandler(store.saved(saved.value))
    else store.setSaving(false)
  }
  return (
    <View role="dialog" aria-label={title} style={styles.sheet}>
      <SheetHeader title={title} onClose={onClose} style={{backgroundColor: colors.primaryBackgroundColor}} />
      {failure || (
        <KeyboardScroll
          style={{flex: 1}}
          bottomOffset={16}
          keyboardShouldPersistTaps="handled"
          contentContainerStyle={{paddingBottom: 12}}
        >
          <FormCards store={store} />
        </KeyboardScroll>
      )}
      <Footer>
        <PrimaryButton
          title="保存"
          disabled={!store.isReady || store.isSaving}
          onPress={save}
          containerStyle={{flex: 1}}
        />
      </Footer>
    </View>
  )
})

export const ProviderFormView = withLocalStore(ProviderForm, ProviderFormStore)

const styles = StyleSheet.create({
  sheet: {
    ...sheetFrame,
    height: Screen.height - 280,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
