/*
 * Shows a dialog that leads from finding a printer to choosing its use, and settles with the
 * finished device or with nothing. `addPrinter` opens the layer, and `Steps` moves between its
 * views while an `AddDeviceStore` holds what was entered. There are three ways to the last view: a
 * Bluetooth match, a scanned binding, or a number typed and confirmed. A scanned label takes a
 * detour, since it names a Bluetooth printer that still has to be matched.
 */
import {observer} from 'mobx-react-lite'
import type {DeviceInfo} from 'print-module/service/printDeviceSvc'
import {useEffect, useRef, useState} from 'react'
import {View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {openLayer, stepAside} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {Input} from '@/component/forms/input'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {printing} from '@/print/printing'
import {AddDeviceStore} from './addDeviceStore'
import {tell, useEventOnTop} from './events'
import {NumberPicture} from './pictures'
import {type BleSettings, PrintBleSettingView} from './printBleSettingView'
import {Uses} from './uses'

type Options = {
  /** The host scans, and answers by the event ble_scan_result. */
  onScan?: () => void
  /** Along the lower edge, and out of the way while the host scans; else in the middle of a large screen. */
  isFull?: boolean
}
type Props = Options & {
  /**
   * Called without a device when the dialog is closed unfinished.
   */
  onClose: (device?: DeviceInfo) => void
}
/**
 * 'type' and 'use' both count as step 2 in the title.
 */
type Step = 'find' | 'type' | 'use'

/** Adds a printer in two steps: which one, and what it prints. Answers it, for the host to save. */
export const addPrinter = ({onScan, isFull = true}: Options = {}) =>
  openLayer<DeviceInfo>(close => <AddPrinter onScan={onScan} isFull={isFull} onClose={close} />, {
    edge: isFull ? 'bottom' : 'center',
  })

const {width, height} = Screen
/**
 * At least 343 wide and otherwise 60% of the screen, but with 32 left free: a width of 1000 gives
 * 600, 400 gives 343, and 360 gives 328. Worked out once, when the module loads.
 */
const panel = {width: Math.min(width - 32, Math.max(343, 0.6 * width)), borderRadius: 12}

const Steps = observer(({onScan, isFull, onClose}: Props) => {
  const store = useLocalStore<AddDeviceStore>()
  const [step, setStep] = useState<Step>('find')
  const settings = useRef<BleSettings>(null)
  // Kept from `scan` until the result arrives, which is when the dialog has to come back.
  const aside = useRef<ReturnType<typeof stepAside>>(undefined)
  function scan() {
    if (isFull) aside.current = stepAside()
    onScan?.()
    printing.svc.handleDisconnectNotiy()
  }
  // Opened without a device, so it starts from the defaults.
  useEffect(() => {
    store.open()
  }, [store])
  // The dialog comes back before the text is read, so it is there again even if reading fails. A
  // text that is dropped or refused leaves the step as it is. A label leaves it too: the settings
  // view searches for that printer, and `matched` moves on. That view is mounted in 'find' alone,
  // hence the optional call.
  useEventOnTop('ble_scan_result', async text => {
    aside.current?.comeBack()
    const read = await busy(() => store.read(text))
    if (read?.value === 'bound') setStep('use')
    if (read?.value === 'label' && store.bleInfo) await settings.current?.matchesToDeviceName(store.bleInfo)
  })
  function goBack() {
    // `TypedNumber` had switched to '3', while the list in 'find' is for Bluetooth. The typed
    // number isn't lost: the store remembers it for '3'.
    if (step === 'type') store.chooseKind('1')
    setStep('find')
  }
  function matched() {
    // Taken over before the step changes, so that `Uses` starts with the matched printer.
    store.takeMatched()
    setStep('use')
  }
  function save() {
    tell('jv_onPrinterAdd')
    // A copy, so the host doesn't hold the store's own record.
    onClose({...store.device})
  }
  return (
    <View role="dialog" aria-label="添加打印机" style={[sheetFrame, {height: height * 0.75}, !isFull && panel]}>
      <SheetHeader
        title={`${step === 'find' ? 1 : 2} / 2`}
        leftItem={step !== 'find' && <TextButton title="返回" onPress={goBack} />}
        onClose={() => onClose()}
      />
      {step === 'find' && (
        <PrintBleSettingView
          isAdd
          ref={settings}
          matchSuccess={matched}
          listHeaderComponet={
            <View style={{paddingHorizontal: r(12), flexDirection: 'row', alignItems: 'center'}}>
              <Txt size={13} style={{flex: 1}}>
                连接蓝牙打印机/打印助手/打印盒/云打印
              </Txt>
              {onScan && <TextButton title="扫码添加" onPress={scan} />}
              <TextButton title="手动添加" onPress={() => setStep('type')} />
            </View>
          }
        />
      )}
      {step === 'type' && <TypedNumber store={store} onDone={() => setStep('use')} />}
      {step === 'use' && <Uses store={store} onSave={save} />}
    </View>
  )
})

/**
 * `Steps` gets its store from `useLocalStore`, so it is used in this wrapped form and not
 * directly.
 */
const AddPrinter = withLocalStore<Props>(Steps, AddDeviceStore)

const TypedNumber = observer(({store, onDone}: {store: AddDeviceStore; onDone: () => void}) => {
  const {code} = store.device
  const confirm = () =>
    busy(
      async () => {
        // Thrown inside `busy`, like the store's own errors, so the message takes the same way to
        // the user.
        if (!code) throw new Error('请先填写打印机制造编号')
        const question = `你选择绑定的设备编号为：${code},请您确认，如输入有误会导致打印到其他地方`
        if (await alertConfirm(question, undefined, undefined, {title: '温馨提示', confirmTitle: '确认'})) onDone()
      },
      {quiet: true},
    )
  // Runs on mount, before anything is typed, and brings back a number entered earlier.
  useEffect(() => store.chooseKind('3'), [store])
  return (
    <View style={{padding: 16, gap: 16}}>
      <Txt size={15} bold>
        手动添加设备
      </Txt>
      <Input
        aria-label="打印机编号"
        placeholder="请输入打印机制造编号"
        value={code ?? ''}
        onChangeText={store.setCloudPrinter}
        style={{
          height: 44,
          paddingHorizontal: 12,
          borderRadius: DefaultTheme.radius.radiusSm,
          backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor,
        }}
      />
      <PrimaryButton title="确定" onPress={confirm} />
      <Txt size={13} style={{textAlign: 'center'}}>
        - 如何找到打印机编号？ -
      </Txt>
      <View style={{alignItems: 'center'}}>
        <NumberPicture />
      </View>
    </View>
  )
})
