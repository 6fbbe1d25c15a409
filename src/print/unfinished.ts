import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {appStorage} from '@/core/storage'

const key = 'PRINTUNFINISHED'

/** What is said of work that the app was closed on. */
const closedOn = {
  tickets: '上次打印菲票时应用被关闭，可能没有打完。请到打印机旁核对，缺少的再重新打印',
  firmware: '上次升级打印机固件时应用被关闭，可能没有升级完。请到打印设置中再升级一次',
}
type Note = {userId: unknown; work: keyof typeof closedOn}

const log = (error: unknown) => qxlog(`unfinished ${messageOf(error)}`)

let underWay = 0
/** Other tabs of a browser have the same note. What they hold is let go when they are closed. */
const inOtherTabs = async () => (await navigator.locks?.query())?.held?.some(({name}) => name === key)

async function forgetIfDone() {
  if (!underWay && !(await inOtherTabs())) await appStorage.remove({key})
}

/** What a printer is being sent is forgotten when the app is closed: a note of it stays until its end. */
export async function noted<T>(note: Note, send: () => Promise<T>): Promise<T> {
  underWay++
  const work = async () => {
    await appStorage.save({key, data: note}).catch(log)
    return send()
  }
  try {
    return await (navigator.locks?.request(key, {mode: 'shared'}, work) ?? work())
  } finally {
    underWay--
    await forgetIfDone().catch(log)
  }
}

/** At the next start. */
export async function tellUnfinished(userId: unknown) {
  const note = await appStorage.load<Note>({key}).catch(() => undefined)
  if (note?.userId !== userId || !note || underWay || (await inOtherTabs())) return
  await appStorage.remove({key})
  await alert(closedOn[note.work])
}
