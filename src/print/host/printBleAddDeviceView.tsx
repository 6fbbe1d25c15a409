/*
 * Shows the form for one printer and keeps its entries in an `AddDeviceStore`; nothing reaches the
 * host until `onSave`. On mount it opens the store with the given device and, if asked, starts the
 * guided binding of a print program or the dialog that adds a printer. Events bring in scanned
 * texts and the chosen template. The kind decides the layout: for '1' the form heads the list of
 * Bluetooth printers, otherwise it scrolls by itself.
 */
import {observer} from 'mobx-react-lite'
import {nativeDevice} from 'print-module/service/nativeDevice'
import type {DeviceInfo} from 'print-module/service/printDeviceSvc'
import {useEffect, useRef} from 'react'
import {ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Group} from '@/component/basics/group'
import {TextButton} from '@/component/basics/text-button'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ActionSheet} from '@/component/dialogs/action-sheet'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {printing} from '@/print/printing'
import {AddDeviceStore} from './addDeviceStore'
import {addPrinter} from './addPrinter'
import {Choice} from './choice'
import {tell, useEvent, useEventOnTop} from './events'
import {showGuide} from './guide'
import {type BleSettings, PrintBleSettingView} from './printBleSettingView'
import type {TemplateFor} from './printBleTemplateView'
import {QrCode} from './qrCode'
import {ChipLabels} from './uses'
import {ViewTitle} from './viewTitle'

type Props = {
  deviceInfo?: DeviceInfo
  needNavi?: boolean
  /** The title's 保存: the host takes what was entered. */
  onSave?: (device: DeviceInfo) => void
  /**
   * The host shows the templates and calls `onBack` afterwards, which loads the template's name
   * anew.
   */
  chooseTemplate?: (given: {deviceInfo: TemplateFor; onBack: () => void}) => void
  /** The host scans, and answers by the event ble_scan_result. */
  onScan?: () => void
  /** A print program that is to be bound at once. */
  printInfo?: object
  /** The dialog that adds a printer was closed without one. */
  closeAdd?: () => void
  // Of the printers nearby: see `PrintBleSettingView`.
  matchBleAddress?: string
  isFromBT?: boolean
  isPrintUpgrade?: boolean
  needClose?: boolean
}

const pauses = [
  {type: '0', name: '不停顿'},
  {type: '2', name: '停顿2秒'},
  {type: '4', name: '停顿4秒'},
]
/** One printer of the host, however it is reached. */
const AddDevice = observer((props: Props) => {
  const store = useLocalStore<AddDeviceStore>()
  // Null unless the kind is '1', because the settings view isn't mounted for the others.
  const settings = useRef<BleSettings>(null)
  const {deviceInfo, printInfo} = props
  // Depends on the id alone: a new object for the same printer doesn't throw away what was
  // entered.
  useEffect(() => {
    store.open(deviceInfo)
  }, [deviceInfo?.id])
  // Has to stand after the effect that opens the store. `open` resets the device before its first
  // await, so the kind chosen in `setUp` comes after that reset and isn't overwritten by it.
  // `setUp` isn't awaited: the event goes out while its first question is still on the screen,
  // whatever the answer will be.
  useEffect(() => {
    if (!printInfo) return
    setUp(store, JSON.stringify(printInfo))
    const event = {event: 'print_client_update_log', eventName: 'closeBTPrint', data: {printInfo}}
    void printing.svc.postPrintEvent(event)
  }, [])
  useEffect(() => {
    if (deviceInfo?.addShow) add(props)
  }, [deviceInfo?.addShow])
  // The id goes into the device first, since `loadTemplate` hands over the whole device.
  useEvent('ble_templateSelected', ({templateid}) => {
    store.set({templateid})
    store.loadTemplate()
  })
  // While the dialog of `addPrinter` lies above, that one takes the scan and this view hears
  // nothing. A binding needs no further step here, because the form follows the store; a label
  // still has to be matched in the Bluetooth list.
  useEventOnTop('ble_scan_result', async text => {
    const read = await busy(() => store.read(text))
    if (read?.value === 'label' && store.bleInfo) await settings.current?.matchesToDeviceName(store.bleInfo)
  })

  // One element for both layouts. Its values live in the store, so they survive when a change of
  // kind moves the form to the other place.
  const form = <Form store={store} {...props} />
  return (
    <View style={{flex: 1}}>
      {props.needNavi && (
        <ViewTitle
          title="添加打印机"
          action={props.onSave && '保存'}
          onAction={() => props.onSave?.({...store.device})}
        />
      )}
      {store.device.connectTypeId === '1' ? (
        <PrintBleSettingView
          ref={settings}
          needShowOneToMore
          listHeaderComponet={form}
          matchSuccess={() => store.takeMatched()}
          matchBleAddress={props.matchBleAddress}
          isFromBT={props.isFromBT}
          isPrintUpgrade={props.isPrintUpgrade}
          needClose={props.needClose}
        />
      ) : (
        <ScrollView keyboardShouldPersistTaps="handled">{form}</ScrollView>
      )}
    </View>
  )
})

async function add({deviceInfo, onScan, onSave, closeAdd}: Props) {
  // Without `isFull` on the device the dialog stands in the middle, unlike `addPrinter` called
  // without options.
  const added = await addPrinter({onScan, isFull: !!deviceInfo?.isFull})
  if (added) onSave?.(added)
  else closeAdd?.()
}

const Form = observer(({store, chooseTemplate, onScan}: Props & {store: AddDeviceStore}) => {
  const {device} = store
  const {connectTypeId: kind, scene} = device
  // Makes the handler for one field: `set('printnum')('3')` becomes `store.set({printnum: '3'})`.
  const set = (name: keyof DeviceInfo) => (value: string) => store.set({[name]: value})
  const isCloud = kind === '3'
  // Both are reached by an IP address. The port can be edited for '2' alone; for '4' it comes from
  // the binding or the default.
  const isProgram = kind === '2' || kind === '4'
  const scan = () => {
    onScan?.()
    printing.svc.handleDisconnectNotiy()
  }
  return (
    <>
      <Group>
        <FormEditCell
          type="input"
          title="打印机备注"
          placeholder="打印机备注"
          value={device.rem}
          onInput={set('rem')}
        />
        <Choice
          title="打印机类型"
          value={kind}
          options={store.kinds}
          onChoose={type => store.chooseKind(type as typeof kind)}
        />
        {printing.svc.isSupportScene() && (
          <Choice title="打印机用途" value={scene} options={store.uses} onChoose={set('scene')} />
        )}
        <ChipLabels store={store} />
      </Group>
      <Group title="打印设置">
        {kind === '2' && <FormEditCell title="使用3.0模板" onItemClick={() => nativeDevice().printBTServer?.(true)} />}
        <Copies title="打印份数（1-4份）" value={device.printnum} onChoose={set('printnum')} />
        <Copies title="挂单打印份数（1-4份）" value={device.tempPrintnum} onChoose={set('tempPrintnum')} />
        {(kind === '1' || kind === '4') && scene === '1' && (
          <Choice title="打印停顿" value={device.pauseTime} options={pauses} onChoose={set('pauseTime')} />
        )}
        {isProgram && (
          <FormEditCell
            type="input"
            title="IP地址"
            placeholder="IP地址"
            value={device.ipaddr}
            onInput={set('ipaddr')}
          />
        )}
        {kind === '2' && (
          <FormEditCell type="input" title="端口" placeholder="端口" value={device.port} onInput={set('port')} />
        )}
        {kind === '4' && <FormEditCell title="打印测试" onItemClick={() => busy(store.printTest)} />}
        {isCloud && (
          <FormEditCell
            type="input"
            title="打印机编号"
            placeholder="请输入打印机制造编号"
            value={device.code}
            onInput={store.setCloudPrinter}
          />
        )}
        {store.hasTemplate && (
          <FormEditCell
            title={`当前模板:${store.tempName}`}
            value="修改"
            onItemClick={() => {
              // Picked from the device at the moment of the press; the scene goes under the name
              // `scenes`.
              const {id: printerConfigId, code, printerTypeId} = device
              const wanted = {printerConfigId, code, printerTypeId, scenes: scene}
              chooseTemplate?.({deviceInfo: wanted, onBack: store.loadTemplate})
            }}
          />
        )}
      </Group>
      {(isCloud || kind === '4') && <Binding store={store} onScan={onScan && scan} />}
    </>
  )
})

const Binding = observer(({store, onScan}: {store: AddDeviceStore; onScan?: () => void}) => {
  // The QR code carries printConfig itself. For kind '4' that is the JSON `bind` stored, so
  // another device that scans it can bind the same print program through `read`.
  const {printConfig, clientId, connectTypeId} = store.device
  return (
    <Card style={{paddingLeft: r(12), paddingBottom: 12}}>
      <View style={{minHeight: 44, flexDirection: 'row', alignItems: 'center'}}>
        <Txt size={14} bold style={{flex: 1}}>
          绑定列表
        </Txt>
        {onScan && <TextButton title="扫一扫" onPress={onScan} />}
      </View>
      {printConfig ? (
        <View style={{flexDirection: 'row', alignItems: 'center', gap: 12}}>
          <QrCode text={printConfig} size={60} />
          <View>
            <Txt>{connectTypeId === '4' ? store.printerTypeName : clientId}</Txt>
            <Txt size={13}>{`${printing.svc.applicationName()} ${clientId}`}</Txt>
          </View>
        </View>
      ) : (
        <Txt size={13}>{'暂无设备\n点击上方【扫一扫】按钮，扫描打印程序二维码进行绑定打印程序'}</Txt>
      )}
    </Card>
  )
})

/**
 * The sheet answers with a position, not a value: 2 stands for '3'. A position outside the list
 * gives '1'.
 */
const counts = ['1', '2', '3', '4']

const Copies = ({title, value, onChoose}: {title: string; value?: string; onChoose: (count: string) => void}) => (
  <FormEditCell
    title={title}
    value={value}
    onItemClick={() =>
      ActionSheet.showActionSheetWithOptions({options: counts}, place => onChoose(counts[place] ?? '1'))
    }
  />
)

/** Binds a print program and has it print a page. */
async function setUp(store: AddDeviceStore, content: string) {
  const ask = (message: string, title: string, confirmTitle: string) =>
    alertConfirm(message, undefined, undefined, {title, confirmTitle})
  // Chosen before the first question, so the form behind it already shows this kind, and it stays
  // chosen if the user declines.
  store.chooseKind('4')
  // From here each step depends on the one before: a refusal or a failed step ends the set-up, and
  // the host isn't told that it is complete.
  if (!(await ask('点击”下一步“将开启设置\n并自动完成打印设置', '开启设置(1/2)', '下一步'))) return
  // The content has to hold clientId or code; otherwise `read` doesn't take it for a binding.
  if (!(await busy(() => store.read(content)))) return
  if (!(await ask('已完成所有打印设置\n请点击”打印测试“', '打印测试(2/2)', '打印测试'))) return
  // The program's answer goes through `read` again. Within two seconds of the first reading it is
  // dropped there, and the binding already made remains.
  if (!(await busy(store.printTest))) return
  // Waits until the guide is closed, so the host hears of the completion after the user has seen
  // it.
  await showGuide()
  tell('ble_complete_config', {type: 'jv_BLEPrintServer'})
  nativeDevice().upgradePrinter?.({status: '0'})
}

/**
 * Gives `AddDevice` the store that its `useLocalStore` asks for; hosts use this wrapped form.
 */
export const PrintBleAddDeviceView = withLocalStore<Props>(AddDevice, AddDeviceStore)
