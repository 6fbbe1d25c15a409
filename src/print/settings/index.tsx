/*
 * Builds the Bluetooth settings screen around `BLESettingStore`. The rows and the test print work
 * on the store's own `printers`, so what is matched in the rows is also what gets tested and
 * saved.
 */
import {PrimaryButton} from '@/component/basics/primary-button'
import {busy} from '@/component/dialogs/busy'
import {editScreen} from '@/component/screens/edit-screen'
import {BLESettingStore} from './bleSettingStore'
import {PrinterRows} from './printerRows'

/** Finds the printer beside the phone; tickets are printed there once it is saved. */
export const BLESettingScreen = editScreen(BLESettingStore, {
  title: '蓝牙配置',
  record: ({params}) => ({info: params.printerConfig}),
  // With `null` for no record, `open` lets go of a printer matched earlier; `undefined` would keep
  // it and not count as a trial.
  below: ({store: {printers, record}}) => <PrinterRows printers={printers} saved={record ?? null} />,
  foot: ({store: {printers}}) =>
    !!printers.matched && (
      <PrimaryButton
        plain
        title="打印测试"
        onPress={() => busy(printers.printTest, {text: '正在打印', success: '已发送到打印机'})}
        containerStyle={{flex: 1}}
      />
    ),
  saved: '保存成功',
})
