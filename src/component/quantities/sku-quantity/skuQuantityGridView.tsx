import {observer} from 'mobx-react-lite'
import {useLayoutEffect, useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {FormEditView} from '@/component/forms/form-edit-view'
import {QuantityGrid} from '@/component/quantities/quantity-grid'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import type {SkuQuantityStore} from './skuQuantityStore'

type Props = {
  store: SkuQuantityStore<any>
  saveButtonTitle?: string
  /** Stands above the grid. */
  tableName?: string
}

/** A sheet's form rows, its quantities by colour and size, and its save button. */
export const SkuQuantityGridView = observer(({store, saveButtonTitle = '保存', tableName}: Props) => {
  const {width} = useWindowDimensions()
  useLayoutEffect(() => store.setScreenWidth(width), [store, width])
  const [isSaving, setSaving] = useState(false)
  // The busy sign keeps fingers away from the button, but not the Enter key.
  async function save() {
    setSaving(true)
    await busy(async () => {
      store.quantities.check()
      await store.save()
    })
    setSaving(false)
  }
  return (
    <View style={styles.page}>
      <KeyboardScroll keyboardShouldPersistTaps="handled" style={{flex: 1}}>
        <FormEditView store={store} />
        <View style={styles.table}>
          <QuantityGrid quantities={store.quantities} title={tableName} />
        </View>
      </KeyboardScroll>
      {store.canSave && (
        <Footer>
          <PrimaryButton title={saveButtonTitle} disabled={isSaving} onPress={save} containerStyle={{flex: 1}} />
        </Footer>
      )}
    </View>
  )
})

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: DefaultTheme.colors.primaryBackgroundColor},
  table: {padding: 12},
})
