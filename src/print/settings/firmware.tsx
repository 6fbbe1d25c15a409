/*
 * Looks for newer firmware for the matched printer and writes it once the user agrees.
 * `upgradeFirmware` does the check and either passes the find on to `offerFirmware` or says that
 * there is nothing new. `offerFirmware` asks, opens a layer that neither a tap beside it nor the
 * back button closes, and runs `write`, whose progress flows through an observable box into
 * `Progress`. Success and failure both end with the layer closed and one message.
 */
import Printer from 'lucide-react-native/icons/printer'
import {observable, runInAction} from 'mobx'
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert, alertConfirm} from '@/component/dialogs/alert'
import {busy, messageOf} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {noted} from '@/print/unfinished'

const warning = '固件升级过程中请保持屏幕常亮并且不要关闭打印机和退出应用；否则打印机可能会出现异常情况'
const done = '固件升级成功，请在当前页面重新匹配打印机并点击保存'
const doneAfterForgetting = '固件升级成功，请到系统蓝牙中忽略该打印机，再到App中重新匹配打印机并点击保存'

/** These keep an old pairing, which no longer fits. */
const paired = [190, 260, 180, 300, 310]

/** That there is for the matched printer. */
export async function newerFirmware() {
  const {svc} = await useGlobalData(AppPrintSvc).printing()
  const {upgradeFlag, upgradeUrl, name} = await svc.checkFirmwareUpgrade()
  // A flag without a URL counts as no update, since there would be nothing to write.
  return upgradeFlag && upgradeUrl ? {svc, upgradeUrl, name} : undefined
}

export async function upgradeFirmware() {
  const found = await busy(newerFirmware)
  // Without a result from `busy` there is nothing to go on with. A result whose `value` is
  // undefined is another case: the check ran and found nothing newer, which the user is told.
  if (!found) return
  if (found.value) await offerFirmware(found.value)
  else await alert('当前打印机没有新的固件需要升级')
}

type Newer = NonNullable<Awaited<ReturnType<typeof newerFirmware>>>

/** A printer takes any file to its end, and throws one away that is damaged or another model's. */
async function write({svc, upgradeUrl, name}: Newer, emit: (event: string, share: number) => void) {
  await svc.connect(svc.currMatchBleDeviceID ?? '')
  // Has to be read before the transfer, or there would be nothing to compare the new version with.
  const before = await svc.firmwareVersion()
  await svc.upgradeFirmware(name, upgradeUrl, {emit})
  // The transfer can end without an error although the printer kept its old firmware, and only the
  // version shows it: 1.2 before and 1.2 after throws. A '-1' before skips the comparison, so the
  // second reading isn't even asked for.
  if (before !== '-1' && before === (await svc.firmwareVersion()))
    throw new Error(`打印机的固件没有变化，仍是${before}。请重启打印机，再点“固件升级”看看是否还需要升级`)
}

/** Writes it after a question. */
export async function offerFirmware(newer: Newer) {
  if (!(await alertConfirm(warning))) return
  const progress = observable.box(0)
  // Does nothing until the layer's content is built, which puts the layer's own `end` in its
  // place.
  let close = () => {}
  const layer = openLayer(
    end => {
      close = end
      return <Progress share={progress} />
    },
    {edge: 'center', maskClosable: false, backClosable: false},
  )
  const emit = (_event: string, share: number) => runInAction(() => progress.set(share))
  const note = {userId: useGlobalData(UserStore).user.userId, work: 'firmware'} as const
  // A rejection becomes its message and success becomes undefined, so the lines below run either
  // way and the layer can't stay open after a failure.
  const failure = await noted(note, () => write(newer, emit)).then(() => undefined, messageOf)
  close()
  await layer
  // A printer without a known type counts as 0, which isn't in `paired`, and gets the plain
  // success text.
  await alert(failure ?? (paired.includes(newer.svc.currDefaultPrinterType?.id ?? 0) ? doneAfterForgetting : done))
}

const {colors, radius} = DefaultTheme

const Progress = observer(({share}: {share: {get: () => number}}) => {
  // Expects a share between 0 and 1: 0.426 becomes 43%, which serves both as the text and as the
  // width of the bar.
  const percent = `${Math.round(100 * share.get())}%` as const
  return (
    <View
      role="dialog"
      aria-label="打印固件更新中"
      style={{
        width: 276,
        padding: 20,
        alignItems: 'center',
        gap: 12,
        borderRadius: radius.radiusCard,
        backgroundColor: colors.primaryBackgroundColor,
      }}
    >
      <Printer size={56} strokeWidth={1} color={colors.primaryThemeColor} />
      <Txt style={{textAlign: 'center'}}>{'打印固件更新中...\n预计需要等待3~5分钟'}</Txt>
      <Txt size={20} bold figures>
        {percent}
      </Txt>
      <View style={{alignSelf: 'stretch', height: 6, borderRadius: 3, backgroundColor: colors.divideLineColor}}>
        <View style={{width: percent, height: 6, borderRadius: 3, backgroundColor: colors.primaryThemeColor}} />
      </View>
      <Txt size={12} color={colors.secondaryInfoColor} style={{textAlign: 'center'}}>
        请勿关闭打印机与当前页面并且保持屏幕常亮，以免造成打印机损坏
      </Txt>
    </View>
  )
})
