import {
  type ConnectKind,
  connectKinds,
  type DeviceInfo,
  deviceInfoOf,
  PrintDeviceSvc,
} from 'print-module/service/printDeviceSvc'
import {scenes} from 'print-module/service/types'
import {useEffect, useState} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy, messageOf} from '@/component/dialogs/busy'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {RefreshListView, RefreshState} from '@/component/lists/refresh-list-view'
import {printing} from '@/print/printing'
import {OnOff} from './choice'
import {useEvent} from './events'
import {ViewTitle} from './viewTitle'

type Props = {
  /** With nothing to add a printer. */
  onAddDevice?: (given: {deviceInfo?: DeviceInfo}) => void
  /** Opens the first one after each load. */
  autoSelect?: boolean
  needNavi?: boolean
  onDataLoaded?: (devices: DeviceInfo[]) => void
}

export function subtitleOf({connectTypeId, scene, printerInfo}: DeviceInfo) {
  const use = scenes.find(({type}) => type === scene)
  return `${connectKinds[connectTypeId]}${use ? `(${use.name})` : ''}${printerInfo ? `-${printerInfo.name}` : ''}`
}

const DeviceTitle = ({device}: {device: DeviceInfo}) => (
  <View style={{paddingVertical: 8, gap: 2}}>
    <Txt size={15}>{device.rem || device.code}</Txt>
    <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
      {subtitleOf(device)}
    </Txt>
  </View>
)

const bluetooth: ConnectKind = '1'

/** The host's printers. */
export function PrintBleDeviceView({onAddDevice, autoSelect, needNavi, onDataLoaded}: Props) {
  const [devices, setDevices] = useState<DeviceInfo[]>([])
  const [isLoading, setLoading] = useState(false)
  const [chosen, setChosen] = useState<string>()
  const [isAutomatic, setAutomatic] = useState(true)

  function open(deviceInfo: DeviceInfo) {
    setChosen(deviceInfo.id)
    onAddDevice?.({deviceInfo})
  }
  async function load() {
    setLoading(true)
    let shown = devices
    try {
      shown = ((await PrintDeviceSvc.getDeviceInfo()) ?? []).map(deviceInfoOf)
      setDevices(shown)
      if (autoSelect && shown[0]) open(shown[0])
      await PrintDeviceSvc.reloadPrinter()
    } catch (error) {
      printing.svc.logHandle(`load Error-------${messageOf(error)}`)
    } finally {
      setLoading(false)
      onDataLoaded?.(shown)
    }
  }
  useEffect(() => {
    load()
    // A host that knows no such flag leaves it as it is.
    PrintDeviceSvc.getAutoPrintFlag().then(
      flag => setAutomatic(flag === '1'),
      () => {},
    )
  }, [])
  useEvent('bledeviceview_reloaddata', load)

  async function remove(device: DeviceInfo) {
    const isDone = await busy(async () => {
      await PrintDeviceSvc.addDevice({...device, flag: -1})
      if (device.connectTypeId === bluetooth) await printing.svc.deleteBleCacheID(device.scene)
    })
    if (isDone) await load()
  }
  async function setAutoPrint(isOn: boolean) {
    setAutomatic(isOn)
    if (!(await busy(async () => PrintDeviceSvc.setAutoPrintFlag(isOn ? '1' : '0'), {quiet: true}))) setAutomatic(!isOn)
  }
  return (
    <View style={{flex: 1}}>
      {needNavi && <ViewTitle title="打印机列表" action="添加打印机" onAction={() => onAddDevice?.({})} />}
      <RefreshListView
        data={devices}
        refreshState={isLoading ? RefreshState.HeaderRefreshing : RefreshState.Idle}
        onHeaderRefresh={load}
        keyExtractor={({id = ''}) => id}
        ListFooterComponent={
          <Card>
            <OnOff title="开单后自动打印" isOn={isAutomatic} onChange={setAutoPrint} />
          </Card>
        }
        renderItem={({item}) => (
          <Card style={item.id === chosen ? {borderWidth: 1, borderColor: DefaultTheme.chosen.fill} : undefined}>
            <FormEditCell
              title={<DeviceTitle device={item} />}
              onItemClick={() => open(item)}
              swipeBtnItems={[{text: '删除', type: 'delete', onPress: () => remove(item)}]}
            />
          </Card>
        )}
      />
    </View>
  )
}
