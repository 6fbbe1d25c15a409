import {observer} from 'mobx-react-lite'
import type {DeviceInfo} from 'print-module/service/printDeviceSvc'
import {useEffect, useState} from 'react'
import {View} from 'react-native'
import {ChoiceChip} from '@/component/basics/choice-chip'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {Input} from '@/component/forms/input'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {printing} from '@/print/printing'
import {AddDeviceStore} from './addDeviceStore'
import {Choice, OnOff} from './choice'
import {tell, useEvent} from './events'
import {PrintBleSettingView} from './printBleSettingView'

type Props = {
  /** The host scans, and answers by the event ble_scan_result. */
  onScan?: () => void
  onClose: (device?: DeviceInfo) => void
}
type Step = 'find' | 'type' | 'use'

/** Adds a printer in two steps: which one, and what it prints. Answers it, for the host to save. */
export const addPrinter = (onScan?: () => void) =>
  openLayer<DeviceInfo>(close => <AddPrinter onScan={onScan} onClose={close} />)

const Steps = observer(({onScan, onClose}: Props) => {
  const store = useLocalStore<AddDeviceStore>()
  const [step, setStep] = useState<Step>('find')
  useEffect(() => {
    store.open()
  }, [store])
  useEvent('ble_scan_result', async text => {
    const read = await busy(() => store.read(text))
    if (read?.value === 'bound') setStep('use')
  })
  function goBack() {
    if (step === 'type') store.chooseKind('1')
    setStep('find')
  }
  function matched() {
    store.set({connectTypeId: '1', printerTypeId: printing.svc.currDefaultPrinterType?.id})
    setStep('use')
  }
  function save() {
    tell('jv_onPrinterAdd')
    onClose({...store.device})
  }
  return (
    <View role="dialog" aria-label="添加打印机" style={[sheetFrame, {height: Screen.height * 0.75}]}>
      <SheetHeader
        title={`${step === 'find' ? 1 : 2} / 2`}
        leftItem={step !== 'find' && <TextButton title="返回" onPress={goBack} />}
        onClose={() => onClose()}
      />
      {step === 'find' && (
        <PrintBleSettingView
          isAdd
          labelled={store.bleInfo}
          matchSuccess={matched}
          header={
            <View style={{paddingHorizontal: r(12), flexDirection: 'row', alignItems: 'center'}}>
              <Txt size={13} style={{flex: 1}}>
                连接蓝牙打印机/打印助手/打印盒/云打印
              </Txt>
              {onScan && <TextButton title="扫码添加" onPress={onScan} />}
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

const AddPrinter = withLocalStore<Props>(Steps, AddDeviceStore)

const TypedNumber = observer(({store, onDone}: {store: AddDeviceStore; onDone: () => void}) => {
  const {code} = store.device
  const confirm = () =>
    busy(
      async () => {
        if (!code) throw new Error('请先填写打印机制造编号')
        const question = `你选择绑定的设备编号为：${code},请您确认，如输入有误会导致打印到其他地方`
        if (await alertConfirm(question, undefined, undefined, {title: '温馨提示', confirmTitle: '确认'})) onDone()
      },
      {quiet: true},
    )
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
        onChangeText={code => store.set({code})}
        style={{
          height: 44,
          paddingHorizontal: 12,
          borderRadius: DefaultTheme.radius.radiusSm,
          backgroundColor: DefaultTheme.colors.primaryGroupBackgroundColor,
        }}
      />
      <PrimaryButton title="确定" onPress={confirm} />
      <Txt size={13} style={{textAlign: 'center'}}>
        打印机编号印在打印机底部的标签上
      </Txt>
    </View>
  )
})

const labelKinds = [
  {type: '0', name: '水洗唛'},
  {type: '1', name: '贴纸'},
]

const Uses = observer(({store, onSave}: {store: AddDeviceStore; onSave: () => void}) => {
  const {device, bleInfo} = store
  const uses = device.connectTypeId === '1' ? printing.svc.printUseTypes(device.printerTypeId) : store.uses
  const hasLabels = device.connectTypeId === '3' && device.scene === '2'
  return (
    <>
      <View style={{flex: 1, padding: 16, gap: 16}}>
        <Txt size={15} bold>
          请先选择您需要打印的内容
        </Txt>
        {bleInfo && <Txt>{`蓝牙名称: ${bleInfo.name}\n蓝牙密码: ${bleInfo.password}`}</Txt>}
        <View role="radiogroup" style={{flexDirection: 'row', flexWrap: 'wrap', gap: 12}}>
          {uses.map(({type, name}) => (
            <ChoiceChip
              key={type}
              title={`打印${name}`}
              isChosen={type === device.scene}
              onPress={() => store.set({scene: type})}
            />
          ))}
        </View>
        {hasLabels && (
          <OnOff title="RFID" isOn={device.rfid === 1} onChange={isOn => store.set({rfid: isOn ? 1 : 0})} />
        )}
        {hasLabels && device.rfid === 1 && (
          <Choice
            title="打印标签类型"
            value={device.rfidTpl}
            options={labelKinds}
            onChoose={rfidTpl => store.set({rfidTpl})}
          />
        )}
      </View>
      <Footer>
        <PrimaryButton title="保存" onPress={onSave} containerStyle={{flex: 1}} />
      </Footer>
    </>
  )
})
