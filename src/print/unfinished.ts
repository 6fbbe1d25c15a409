import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {appStorage} from '@/core/storage'

const key = 'PRINTUNFINISHED'
const told = '上次打印菲票时应用被关闭，可能没有打完。请到打印机旁核对，缺少的再重新打印'

let underWay = 0

/** Tickets are forgotten when the app is closed: a note of them stays until they are out, or their user knows that not. */
export async function noted<T>(userId: unknown, print: () => Promise<T>): Promise<T> {
  underWay++
  try {
    await appStorage.save({key, data: userId}).catch(error => qxlog(`unfinished ${messageOf(error)}`))
    return await print()
  } finally {
    underWay--
    if (!underWay) await appStorage.remove({key}).catch(error => qxlog(`unfinished ${messageOf(error)}`))
  }
}

/** At the next start. */
export async function tellUnfinished(userId: unknown) {
  const noted = await appStorage.load({key}).catch(() => undefined)
  if (underWay || noted === undefined || noted !== userId) return
  await appStorage.remove({key})
  await alert(told)
}
