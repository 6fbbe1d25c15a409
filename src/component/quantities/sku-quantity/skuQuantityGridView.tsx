import {observer} from 'mobx-react-lite'
import {useLayoutEffect, useState} from 'react'
import {StyleSheet, useWindowDimensions, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {FormEditView} from '@/component/forms/form-edit-view'
import {SizeTableInput} from '@/component/quantities/size-table-input'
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
    await busy(() => store.save())
    setSaving(false)
  }
  return (
    <View style={styles.page}>
      <KeyboardScroll keyboardShouldPersistTaps="handled" style={{flex: 1}}>
        <FormEditView store={store} />
        <View style={styles.table}>
          {!!tableName && (
            <Txt size={15} bold>
              {tableName}
            </Txt>
          )}
          <Grid store={store} />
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

/** By itself, so that a key that is typed does not draw the form anew. */
const Grid = observer(({store}: Pick<Props, 'store'>) => (
  <SizeTableInput
    enableKeys={store.enableSkus}
    header={store.header}
    values={store.addtionValue}
    onValueChange={store.updateSKUItem}
    onBatchEdit={store.batchUpdateSKUItem}
  />
))

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: DefaultTheme.colors.primaryBackgroundColor},
  table: {padding: 12, gap: 12},
})
