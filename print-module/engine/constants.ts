export const Constants = {
  BLE_NOT_OPEN: '请检查蓝牙是否已经打开',
  BLE_NO_PERMISSION: '请打开蓝牙权限',
  DEVICE_CONN_TITLE: '已连接',
  DEVICE_DISCONN_TITLE: '设备已断开连接',
  DEVICE_CONN_FAIL_TITLE: '蓝牙连接失败',
  BLE_CONN_TIME_OUT: '1、请确认打印机是否已经打开\n 2、请确认其他人是否正在使用打印机',
  /** The event that tells how much of a firmware has been written, from 0 to 1. */
  SYNC_FIRMWARE_UPGRADE_PROGRESS: 'sync_firmware_upgrade_progress',
} as const

/** The store's key for the printers that were connected over Bluetooth LE. */
export const HistoryDevicesKey = 'printSvcHistoryDevices'

export const connectionLost = '蓝牙已断开连接，尝试重启打印机。'

/** Said of a printer that was found and can't be connected. */
export const matchAdvice = '1.请确认打印机是否打开\n2.请确认他人是否已连接该打印机\n3.请确认匹配码是否正确'

/** What a job that broke off says, behind its reason. */
export const partlyPrinted = '可能已打印了一部分'
/** Said of a job that went to another phone, where nobody knows what became of it there. */
export const outcomeUnknown = `已请另一部手机打印，没有等到结果，${partlyPrinted}。请先到打印机旁看看，缺少时再重新打印`
/** Said where a job can only be printed whole. */
export const startsOver = '，重打会从头开始'
