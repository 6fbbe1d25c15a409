import {alert, alertConfirm} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {ProduceApi} from '@/core/api'
import {appStorage} from '@/core/storage'

const key = 'PRINTUNFINISHED'
const recordsKey = 'PRINTUNFINISHEDRECORDS'

/** What is said of work that the app was closed on. */
const closedOn = {
  tickets: '上次打印菲票时应用被关闭，可能没有打完。请到打印机旁核对，缺少的再重新打印',
  firmware: '上次升级打印机固件时应用被关闭，可能没有升级完。请到打印设置中再升级一次',
}
type Note = {userId: unknown; work: keyof typeof closedOn}

/** The tickets of a cutting record aren't all out. Whoever wants them later goes on with the rest. */
export type RecordNote = {
  userId: unknown
  recordId: string
  /** Style and number of the record. */
  about: string
  count: number
}

const log = (error: unknown) => qxlog(`unfinished ${messageOf(error)}`)

let underWay = 0
/** Other tabs of a browser have the same note. What they hold is let go when they are closed. */
const inOtherTabs = async () => (await navigator.locks?.query())?.held?.some(({name}) => name === key)

async function forgetIfDone() {
  if (!underWay && !(await inOtherTabs())) await appStorage.remove({key})
}

/** What a printer is being sent is forgotten when the app is closed: a note of it stays until its end. */
export async function noted<T>(note: Note | undefined, send: () => Promise<T>): Promise<T> {
  underWay++
  const work = async () => {
    if (note) await appStorage.save({key, data: note}).catch(log)
    return send()
  }
  try {
    return await (navigator.locks?.request(key, {mode: 'shared'}, work) ?? work())
  } finally {
    underWay--
    await forgetIfDone().catch(log)
  }
}

const readNotes = () => appStorage.load<RecordNote[]>({key: recordsKey}).catch((): RecordNote[] => [])

/** One after another: each writes all of them. */
let lastWrite: Promise<unknown> = Promise.resolve()
function writeNotes(change: (notes: RecordNote[]) => RecordNote[]) {
  lastWrite = lastWrite.then(async () => appStorage.save({key: recordsKey, data: change(await readNotes())})).catch(log)
  return lastWrite
}
const isOf = (recordId: unknown) => (note: RecordNote) => note.recordId === String(recordId)

/** Stays until its last ticket is out, or the record is void. */
export const noteRecord = (note: RecordNote) =>
  writeNotes(notes => [...notes.filter(other => !isOf(note.recordId)(other)), note])
export const forgetRecord = (recordId: unknown) => writeNotes(notes => notes.filter(note => !isOf(recordId)(note)))

/** Whether this user has stopped amid the tickets of a cutting record. */
export async function hasStopped(recordId: unknown, userId: unknown) {
  await lastWrite
  return (await readNotes()).some(note => isOf(recordId)(note) && note.userId === userId)
}

async function isVoid({recordId}: RecordNote) {
  const {data} = await new ProduceApi().cutSheetRecordDetail({id: recordId})
  return Number(data?.mainBean?.flag) < 0
}

async function tellRecords(userId: unknown) {
  const open: RecordNote[] = []
  for (const note of await readNotes()) {
    if (note.userId !== userId) continue
    // Where nobody can say it now, it counts as valid.
    if (await isVoid(note).catch(() => false)) await forgetRecord(note.recordId)
    else open.push(note)
  }
  if (!open.length) return
  const lines = open.map(({about, count}) => `${about}：共${count}张`)
  const hint = '请到打印机旁核对。再点这床的“打菲票”，可以接着打印'
  const options = {title: '菲票没有打完', cancleTitle: '都打完了', confirmTitle: '知道了'}
  if (await alertConfirm([...lines, hint].join('\n'), undefined, undefined, options)) return
  for (const {recordId} of open) await forgetRecord(recordId)
}

/** At the next start. */
export async function tellUnfinished(userId: unknown) {
  if (underWay || (await inOtherTabs())) return
  const note = await appStorage.load<Note>({key}).catch(() => undefined)
  if (note?.userId === userId && note) {
    await appStorage.remove({key})
    await alert(closedOn[note.work])
  }
  await tellRecords(userId)
}
