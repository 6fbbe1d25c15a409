import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {r} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {ModalManager, openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetField, sheetFrame} from '@/component/dialogs/sheet-header'
import {ColorWheel} from '@/component/forms/color-wheel'
import {Input} from '@/component/forms/input'
import {unsavedIn} from '@/component/screens/edit-screen/form'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {ColorCardEditStore, type ColorNumberParams} from './colorCardEditStore'

type Saved = {id: number; codeValue: string; codeName: string}

type Props = ColorNumberParams & {
  /** Told of the saved colour number. */
  confirmHandler?: (hexColor: string, colorNumber: Saved) => void
  /** Closes the sheet; without it the sheet that was opened last goes. */
  onClose?: () => unknown
}

const ColorCardEdit = observer(({confirmHandler, onClose = ModalManager.hide, ...params}: Props) => {
  const store = useLocalStore<ColorCardEditStore>()
  useState(() => store.setup(params))
  useSheetGuard(unsavedIn(store))
  async function save() {
    Keyboard.dismiss()
    const saved = await busy(store.save)
    if (!saved) return
    // A number that was there already has its own colour.
    const {val: id, codeValue, hexColor = store.selectColor} = saved.value.data
    onClose()
    confirmHandler?.(hexColor, {id, codeValue, codeName: store.inputColor})
  }
  return (
    <View role="dialog" aria-label="添加色号" style={styles.sheet}>
      <SheetHeader title="添加色号" onClose={() => onClose()} />
      <View style={styles.wheel}>
        <ColorWheel color={store.selectColor || undefined} onChange={store.setSelectColor} />
      </View>
      <Input
        value={store.inputColor}
        onChangeText={store.setInputColor}
        placeholder="输入颜色代码"
        aria-label="颜色代码"
        returnKeyType="done"
        style={styles.field}
      />
      <PrimaryButton title="确认添加" onPress={save} containerStyle={{marginTop: 16, marginHorizontal: r(12)}} />
    </View>
  )
})

/** Adds a colour to a card, or changes one: the content of a sheet. */
export const ColorCardEditScreen = withLocalStore(ColorCardEdit, ColorCardEditStore)

export const openColorNumber = (props: Omit<Props, 'onClose'>) =>
  openLayer(close => <ColorCardEditScreen {...props} onClose={close} />)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 500, paddingBottom: 12},
  // While the code is typed on a small phone, the wheel gives way.
  wheel: {height: 310, flexShrink: 1, overflow: 'hidden', justifyContent: 'center'},
  field: {...sheetField, marginHorizontal: r(12)},
})
