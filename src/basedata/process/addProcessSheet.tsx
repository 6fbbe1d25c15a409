import {useState} from 'react'
import {Keyboard, StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {PrimaryButton} from '@/component/basics/primary-button'
import {r} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {RightTextInput} from '@/component/forms/right-text-input'

type Props = {save: (name: string) => Promise<unknown>; onSaved: () => void; onClose: () => void}

function AddProcessSheet({save, onSaved, onClose}: Props) {
  const [name, setName] = useState('')
  async function submit() {
    Keyboard.dismiss()
    if (await busy(() => save(name))) onSaved()
  }
  return (
    <View role="dialog" aria-label="添加工序" style={styles.sheet}>
      <SheetHeader title="添加工序" onClose={onClose} />
      <RightTextInput
        autoFocus
        returnKeyType="done"
        aria-label="工序名称"
        placeholder="输入工序名称"
        value={name}
        onChangeText={setName}
        style={styles.field}
      />
      <DividerLineH style={{marginHorizontal: r(12)}} />
      <PrimaryButton title="保存" onPress={submit} containerStyle={styles.save} />
    </View>
  )
}

/** Asks for a process's name and saves it. Answers whether there is a new one. */
export const enterProcess = (save: Props['save']) =>
  openLayer<boolean>(close => <AddProcessSheet save={save} onSaved={() => close(true)} onClose={close} />, {
    maskClosable: false,
  })

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 226},
  field: {height: 50, marginTop: 12, marginHorizontal: r(12)},
  save: {marginTop: 40, marginHorizontal: r(12)},
})
