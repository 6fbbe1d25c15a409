import {observer} from 'mobx-react-lite'
import {type ReactNode, useRef} from 'react'
import {Keyboard, StyleSheet, View, type ViewInstance} from 'react-native'
import {r} from '@/component/basics/theme'
import {openMenu} from '@/component/dialogs/popover-menu'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import type {FormItem} from '@/component/forms/form-store'

type Option = {id: unknown; title: string}
type Props = {item: FormItem<any>; onChoose: (option: Option) => void}

/** A row beside whose value its options open. */
export const DropDownRow = observer(({item, onChoose}: Props) => {
  const end = useRef<ViewInstance>(null)
  const {title, value, placeholder, isRequired, disabled, quickChooseData = []} = item
  async function open() {
    Keyboard.dismiss()
    const place = quickChooseData.length ? await openMenu(end, quickChooseData) : undefined
    const chosen = place === undefined ? undefined : quickChooseData[place]
    if (chosen) onChoose(chosen)
  }
  return (
    <View>
      <FormEditCell
        title={title}
        isRequired={isRequired}
        value={value as ReactNode}
        placeholder={placeholder}
        disabled={disabled}
        onValueClick={open}
      />
      <View ref={end} style={styles.end} />
    </View>
  )
})

const styles = StyleSheet.create({
  end: {position: 'absolute', right: r(12), top: 0, bottom: 0, width: 1, pointerEvents: 'none'},
})
