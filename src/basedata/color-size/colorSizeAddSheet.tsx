import {observer} from 'mobx-react-lite'
import {useEffect, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {busy, ifSure} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetField, sheetFrame} from '@/component/dialogs/sheet-header'
import {Input} from '@/component/forms/input'
import {DictApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import {type ColorSize, kindOf} from './entry'

const {colors} = DefaultTheme

@store
export class ColorSizeAddStore {
  id?: number
  ver?: number
  name = ''
  code = ''
  isSize = false
  private saveKey = new SaveKey()

  constructor(
    private dictApi: DictApi,
    private permissionSvc: PermissionSvc,
  ) {}

  setup(item?: ColorSize, isSize = false) {
    this.isSize = isSize
    this.setRecord(item)
    this.name = item?.codeName ?? ''
    this.code = item?.bizCode ?? ''
  }
  get canDisable() {
    return this.permissionSvc.hasPermission(kindOf(this.isSize).rights.disabled.id)
  }
  setName(name: string) {
    this.name = name
  }
  setCode(code: string) {
    this.code = code
  }

  /** Answers the entry's id. What a name must be like is the server's to say. */
  async updateColor(): Promise<string> {
    const typeId = Number(kindOf(this.isSize).typeId)
    const {data} = await this.saveKey.send({
      content: () => ({typeId, id: this.id, ver: this.ver, bizCode: this.code, codeName: this.name}),
      post: (jsonParam, hashKey) => this.dictApi.updateDict({jsonParam, hashKey}),
      change: ({data}) => this.setRecord({id: data.val, ver: data.ver}),
    })
    return data.val
  }
  private setRecord(item?: {id: number; ver?: number}) {
    this.id = item?.id
    this.ver = item?.ver
  }
  async toggleState(id: string, isEnabled: boolean) {
    await (isEnabled ? this.dictApi.disableDict({id}) : this.dictApi.enableDict({id}))
  }
}

type Props = {
  /** Absent to add one. */
  item?: ColorSize
  isSize?: boolean
  /** Told the entry's id when something has changed. */
  completionHandler?: (id: string) => void
  onClose: () => void
}

const Sheet = observer(({item, isSize, completionHandler, onClose}: Props) => {
  const store = useLocalStore<ColorSizeAddStore>()
  const nameField = useRef<TextInputInstance>(null)
  useState(() => store.setup(item, isSize))
  useEffect(() => {
    // Together with the sheet's way in, the keyboard's would stutter.
    const timer = setTimeout(() => nameField.current?.focus(), 300)
    return () => clearTimeout(timer)
  }, [])

  const {noun} = kindOf(isSize)
  const isEnabled = item?.flag === 1
  const action = isEnabled ? '停用' : '启用'
  function done(id: string) {
    onClose()
    completionHandler?.(id)
  }
  async function save() {
    Keyboard.dismiss()
    const saved = await busy(store.updateColor)
    if (saved) done(String(saved.value))
  }
  async function toggle() {
    const id = String(item?.id)
    if (await ifSure(`确认${action}吗?`, () => store.toggleState(id, isEnabled))) done(id)
  }
  return (
    <View role="dialog" aria-label={`添加${noun}`} style={styles.sheet}>
      <SheetHeader
        title={`添加${noun}`}
        onClose={onClose}
        leftItem={item && store.canDisable && <TextButton title={action} color={colors.redColor} onPress={toggle} />}
      />
      <View style={styles.fields}>
        <Input
          ref={nameField}
          value={store.name}
          onChangeText={store.setName}
          placeholder={`输入${noun}名称`}
          aria-label={`${noun}名称`}
          style={sheetField}
        />
        <Input
          value={store.code}
          onChangeText={store.setCode}
          placeholder={`输入${noun}代码`}
          aria-label={`${noun}代码`}
          style={sheetField}
        />
      </View>
      <PrimaryButton title="保存" onPress={save} containerStyle={{marginTop: 40, marginHorizontal: r(12)}} />
    </View>
  )
})

/** Adds a garment colour or size, or changes one. */
export const ColorSizeAddSheet = withLocalStore(Sheet, ColorSizeAddStore)

export const openColorSizeSheet = (props: Omit<Props, 'onClose'>) =>
  openLayer(close => <ColorSizeAddSheet {...props} onClose={close} />)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 300},
  fields: {gap: 12, paddingHorizontal: r(12), paddingTop: 12},
})
