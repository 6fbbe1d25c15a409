import {printerTypes} from 'print-module/engine/models'
import type {DeviceInfo, HostPrinter} from 'print-module/service/printDeviceSvc'
import {useEffect, useState} from 'react'
import {DeviceEventEmitter} from 'react-native'
import {Page} from '@/component/basics/page'
import {busy} from '@/component/dialogs/busy'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {addPrinter, PrintBleSettingView, PrintDeviceSvc, PrinterConfigView, PrintTaskView} from '@/print/host'
import {showGuide} from '@/print/host/guide'
import {printing} from '@/print/printing'
import type {Examples} from './frame'

/** A till's printers, kept until the page is left. */
let printers: HostPrinter[] = [
  {id: 1, connectTypeId: 1, printerTypeId: 460, scene: 1, code: 'JV98-01', params: '{"rem":"前台小票"}'},
  {id: 2, connectTypeId: 3, scene: 2, code: 'YL-0815', params: '{"rem":"仓库标签"}'},
]
function save({id, connectTypeId, scene, code, rem, printerTypeId, flag}: DeviceInfo) {
  if (flag === -1) {
    printers = printers.filter(printer => String(printer.id) !== id)
    return
  }
  const kept = printers.find(printer => String(printer.id) === id)
  const fields = {connectTypeId: Number(connectTypeId), scene: Number(scene), code, printerTypeId}
  const params = JSON.stringify({rem})
  if (kept) Object.assign(kept, fields, {params})
  else printers.push({id: Math.max(0, ...printers.map(({id}) => id)) + 1, ...fields, params})
}

function useHost() {
  const [isReady, setReady] = useState(false)
  useEffect(() => {
    PrintDeviceSvc.setConfig({
      getDevices: () => printers,
      addDevice: save,
      getAutoPrintFlag: () => '1',
      setAutoPrintFlag: () => {},
      reloadPrinter: () => {},
      getEnableBTServer: () => '0',
      getEnablePrintApp: () => '1',
    })
    busy(async () => printing.svc.setConfig({needScene: true, getPrinterTypes: () => printerTypes})).then(() =>
      setReady(true),
    )
  }, [])
  return isReady
}

const PrinterHost = () => (
  <Page>
    <NavigationHeader
      titleItem="打印机主机"
      rightItem="添加"
      onRightItemClick={async () => {
        const added = await addPrinter()
        if (!added) return
        save(added)
        DeviceEventEmitter.emit('bledeviceview_reloaddata')
      }}
    />
    {useHost() && <PrinterConfigView />}
  </Page>
)

const PrintTasks = () => (
  <Page>
    <NavigationHeader titleItem="打印任务" />
    <PrintTaskView />
  </Page>
)

const UpgradedPrinter = () => (
  <Page>
    <NavigationHeader titleItem="升级打印机" rightItem="设置完成" onRightItemClick={() => showGuide()} />
    {useHost() && <PrintBleSettingView isPrintUpgrade matchBleAddress="dc:0d:30:00:00:02" />}
  </Page>
)

export const printerHost: Examples = {打印机主机: PrinterHost, 打印任务: PrintTasks, 升级打印机: UpgradedPrinter}
