import {useGlobalData} from '@/core/inject'
import {isUnanswered} from '@/core/request/errors'
import {UserStore} from '@/core/session/userStore'

/** Somebody who prints the same later wants it once more. */
const soon = 10 * 60_000

/** The keys of prints whose answers were lost: the paper may lie at the printer already. */
const lost = new Map<string, string>()

const isPrint = (asked: object = {}) =>
  // For the phone's own printer the server only makes the ticket.
  'printConfigId' in asked && !('printerType' in asked && asked.printerType === 1)

/** No program on a PC prints yet: the server answers where the paper's PDF is. */
type Pdf = {url: string; title: string}
let show = (_pdf: Pdf) => {}
/** Hears of each, whatever was printed. */
export const showPrinted = (opener: typeof show) => {
  show = opener
}
const isPdf = (data: unknown): data is Pdf => !!data && typeof data === 'object' && 'url' in data && !!data.url

type Asked = {jsonParam?: object}
type Send<T> = (asked: object) => Promise<T>

/** What the server is to print. Pressed again after a lost answer it counts once. */
export async function printingOnce<T extends {data?: unknown}>(asked: Asked, send: Send<T>): Promise<T> {
  if (!isPrint(asked) && !isPrint(asked.jsonParam)) return send(asked)
  const answer = await ('hashKey' in asked ? send(asked) : once(asked, send))
  // Whoever prints a PDF has it before him.
  if (isPdf(answer.data) && !('pdfUrl' in asked)) show(answer.data)
  return answer
}

async function once<T>(asked: Asked, send: Send<T>): Promise<T> {
  const print = JSON.stringify(asked)
  const hashKey = lost.get(print) ?? useGlobalData(UserStore).getHashKey()
  try {
    const answer = await send({...asked, hashKey})
    lost.delete(print)
    return answer
  } catch (error) {
    if (!isUnanswered(error)) lost.delete(print)
    else if (!lost.has(print)) {
      lost.set(print, hashKey)
      setTimeout(() => lost.delete(print), soon)
    }
    throw error
  }
}
