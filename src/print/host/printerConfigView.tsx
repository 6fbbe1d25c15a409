import type {DeviceInfo} from 'print-module/service/printDeviceSvc'
import {PrintDeviceSvc} from 'print-module/service/printDeviceSvc'
import {useState} from 'react'
import {View} from 'react-native'
import {busy} from '@/component/dialogs/busy'
import {printing} from '@/print/printing'
import {tell} from './events'
import {PrintBleAddDeviceView} from './printBleAddDeviceView'
import {PrintBleDeviceView} from './printBleDeviceView'
import {PrintBleTemplateView, type TemplateFor} from './printBleTemplateView'

type Choosing = {deviceInfo: TemplateFor; onBack: () => void}

/** The host's printers, and beside them the one that is being set up: for tablets and tills. */
export function PrinterConfigView() {
  const [chosen, setChosen] = useState<{deviceInfo?: DeviceInfo}>({})
  const [choosing, setChoosing] = useState<Choosing>()
  async function save(device: DeviceInfo) {
    const saved = await busy(
      async () => {
        await PrintDeviceSvc.addDevice(device)
        // What it is used for is printed there from now on. Another one may have printed meanwhile.
        const isCurrent = device.connectTypeId === '1' && device.code === printing.svc.currentPrintName
        if (isCurrent) await printing.svc.setBleDeviveIdByScene(device.scene)
      },
      {success: '保存成功'},
    )
    if (saved) tell('bledeviceview_reloaddata')
  }
  function back() {
    choosing?.onBack()
    setChoosing(undefined)
  }
  return (
    <View style={{flex: 1, flexDirection: 'row'}}>
      <View style={{width: '40%'}}>
        <PrintBleDeviceView autoSelect needNavi onAddDevice={given => !choosing && setChosen(given)} />
      </View>
      <View style={{width: '60%'}}>
        {choosing && (
          <PrintBleTemplateView needNavi deviceinfo={choosing.deviceInfo} onBack={back} onChooseTemplate={back} />
        )}
        {/* What was entered stays. */}
        <View style={{flex: 1, display: choosing ? 'none' : 'flex'}}>
          <PrintBleAddDeviceView
            key={chosen.deviceInfo?.id ?? 'new'}
            needNavi
            deviceInfo={chosen.deviceInfo}
            onSave={save}
            chooseTemplate={setChoosing}
          />
        </View>
      </View>
    </View>
  )
}
