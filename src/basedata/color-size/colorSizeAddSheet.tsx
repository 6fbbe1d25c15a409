import {observer} from 'mobx-react-lite'
import {useEffect, useRef, useState} from 'react'
import {Keyboard, StyleSheet, type TextInputInstance, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {busy, ifSure} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetField, sheetFrame} from '@/component/dialogs/sheet-header'
import {inputRow} from '@/component/forms/form-store'
import {Input} from '@/component/forms/input'
import {EditStore, type Id, type SaveRequest} from '@/component/screens/edit-screen'
import {unsavedIn} from '@/component/screens/edit-screen/form'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {DictApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type ColorSize, kindOf} from './entry'

const {colors} = DefaultTheme

@store
export class ColorSizeAddStore extends EditStore<'codeName' | 'bizCode', ColorSize> {
  isSize = false

  constructor(
    private dictApi: DictApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }

  setup(item?: ColorSize, isSize = false) {
    this.isSize = isSize
    this.open({info: item})
  }
  get canUpdate() {
    return this.permissionSvc.hasPermission(kindOf(this.isSize).rights.update.id)
  }
  get canDisable() {
    return this.permissionSvc.hasPermission(kindOf(this.isSize).rights.disabled.id)
  }
  get name(): string {
    return this.itemPropsForKey('codeName', 'value') ?? ''
  }
  get code(): string {
    return this.itemPropsForKey('bizCode', 'value') ?? ''
  }
  setName(value: string) {
    this.updateItemPropsForKey('codeName', {value})
  }
  setCode(value: string) {
    this.updateItemPropsForKey('bizCode', {value})
  }

  protected rows(item?: ColorSize) {
    return [inputRow('codeName', '名称', item?.codeName), inputRow('bizCode', '代码', item?.bizCode)]
  }
  protected read(id: Id) {
    return this.dictApi.fetchDictDetail({id})
  }
  /** What a name must be like is the server's to say. */
  protected content() {
    return {typeId: Number(kindOf(this.isSize).typeId), bizCode: this.code, codeName: this.name}
  }
  protected write(request: SaveRequest) {
    return this.dictApi.updateDict(request)
  }
  /** Answers the entry's id. */
  async updateColor(): Promise<string> {
    return (await this.save()).data.val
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
  useSheetGuard(unsavedIn(store))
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
    if (await ifSure(`确认${action}吗?`, () => store.toggleState(id, isEnabled), {about: item?.codeName})) done(id)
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
