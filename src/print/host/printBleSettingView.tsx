import Printer from 'lucide-react-native/icons/printer'
import {observer} from 'mobx-react-lite'
import type {DeviceSection} from 'print-module/service'
import {nativeDevice} from 'print-module/service/nativeDevice'
import {type ReactNode, type Ref, useEffect, useImperativeHandle, useState} from 'react'
import {ActivityIndicator, Platform, ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {printing} from '@/print/printing'
import {NearbyPrinters} from '@/print/settings/nearbyPrinters'
import {type PrinterLooks, PrinterRows} from '@/print/settings/printerRows'
import {tell, useEventOnTop} from './events'

/** What a host may ask of the view that it shows. */
export type BleSettings = {
  readonly sectionData: DeviceSection[]
  /** Connects the one that was found under this name. */
  matchesToDeviceName: (printer: {name: string}) => Promise<void>
}

type Props = PrinterLooks & {
  ref?: Ref<BleSettings>
  /** Only to add a printer. */
  isAdd?: boolean
  /** Whether the user may share the printer with other phones. */
  needShowOneToMore?: boolean
  /** The address of the printer that is to be matched by itself. */
  matchBleAddress?: string
  /** Opened from the set-up of a print server. */
  isFromBT?: boolean
  /** A page that upgrades the printer, in place of the list. */
  isPrintUpgrade?: boolean
  needClose?: boolean
  matchSuccess?: () => void
  /** Scrolls away with the printers. */
  listHeaderComponet?: ReactNode
}

const upgrading = '升级中...'
const testTitle = {title: '打印测试(2/2)', confirmTitle: '打印测试'}

/** The printers around the phone, for a host that shows them on a screen of its own. */
const Settings = observer(({isAdd, matchBleAddress, isFromBT, isPrintUpgrade, ...props}: Props) => {
  const printers = useLocalStore<NearbyPrinters>()
  const [isClosable, setClosable] = useState(!!props.needClose)
  /** The host goes on with the printer once it is matched, and may ask the user something. */
  const [isUpgrading, setUpgrading] = useState(false)
  const test = () => busy(printers.printTest, {text: '正在打印'})
  function matched() {
    tell('matchSuccess')
    props.matchSuccess?.()
  }
  async function matchByItself(text: string) {
    if (!matchBleAddress) return
    printing.svc.handleDisconnectNotiy()
    nativeDevice().upgradePrinter?.({status: '1'})
    const isDone = await busy(
      async () => {
        await printers.matchByAddress(matchBleAddress)
        await printers.share(!!isFromBT)
      },
      {text},
    )
    if (!isDone) return setClosable(true)
    setUpgrading(true)
    matched()
    tell('jv_onPrinterAdd', {type: isFromBT ? 'jv_BTAddPrinter' : 'jv_autoAddPrinter'})
  }
  async function begin() {
    const options = {title: '开启设置(1/2)', confirmTitle: '下一步'}
    const question = '点击”下一步“将开启设置\n并自动完成打印设置'
    if (!(await alertConfirm(question, undefined, undefined, options))) return
    const data = {printerMac: matchBleAddress}
    void printing.svc.postPrintEvent({event: 'print_client_update_log', eventName: 'synBleData', data})
    await matchByItself('配置中...')
  }
  useEffect(() => {
    if (matchBleAddress && isFromBT) begin()
  }, [])
  async function matchNamed({name}: {name: string}) {
    if (await busy(() => printers.matchByName(name), {text: '正在连接'})) matched()
  }
  useImperativeHandle(props.ref, () => ({
    get sectionData() {
      return printers.sections
    },
    matchesToDeviceName: matchNamed,
  }))
  const {isMatching} = printers
  useEffect(() => {
    // An iPad's host shows it above its own screens.
    if (!isAdd || Platform.OS !== 'ios' || !isMatching) return
    nativeDevice().updateTaskList?.({showMsg: 'loading'})
    return () => void setTimeout(() => nativeDevice().updateTaskList?.({showMsg: 'dismiss'}), 1000)
  }, [isAdd, isMatching])
  useEventOnTop('FirmwareUpgrade', async () => {
    setUpgrading(false)
    nativeDevice().upgradePrinter?.({status: '2'})
    await test()
    const question = '已完成所有打印设置\n请点击”打印测试“'
    if (isFromBT && (await alertConfirm(question, undefined, undefined, testTitle))) await test()
  })

  if (isPrintUpgrade)
    return (
      <Card style={{padding: 24, alignItems: 'center', gap: 16}}>
        <Printer size={56} strokeWidth={1} />
        <Txt>升级打印机时请不要关闭它</Txt>
        {isUpgrading ? (
          <>
            <ActivityIndicator color={DefaultTheme.colors.primaryThemeColor} />
            <Txt>{upgrading}</Txt>
          </>
        ) : (
          <PrimaryButton title="开始升级" onPress={() => matchByItself(upgrading)} />
        )}
        {isClosable && <TextButton title="关闭" onPress={() => nativeDevice().upgradePrinter?.({status: '3'})} />}
        <View style={{display: 'none'}}>
          <PrinterRows printers={printers} />
        </View>
      </Card>
    )
  return (
    <ScrollView style={{flex: 1}} contentContainerStyle={{paddingBottom: 12}} keyboardShouldPersistTaps="handled">
      {props.listHeaderComponet}
      <PrinterRows
        printers={printers}
        isAdd={isAdd}
        hidesSharing={!props.needShowOneToMore}
        looks={props}
        onMatch={matched}
      />
    </ScrollView>
  )
})

export const PrintBleSettingView = withLocalStore<Props>(Settings, NearbyPrinters)
