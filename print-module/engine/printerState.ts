import {fromBase64, toBase64} from './bytes'
import type {CommunicateSvc} from './communicateSvc'
import {printHost} from './host'

/** Asks a printer what it lacks. */
export const statusQuery = toBase64(Uint8Array.of(0x10, 0x08, 0x4a, 0x56))

/** One bit of the answer for each, and what is to be done. */
const troubles = [
  ['打印机的盖子没有合上', '合上'],
  ['打印机缺纸', '装好纸'],
  ['打印机出现故障', '重启打印机'],
  ['打印头过热', '等它冷却'],
] as const

/** Not every printer answers; one that doesn't even take the question is stuck. */
const [answerMilliseconds, takeMilliseconds] = [300, 3000]
/** Nor does one whose memory is full of tickets, until it has printed most of them. */
export const fullMilliseconds = 15_000

/**
 * Fails where a connected printer says that it can't print, or doesn't react. Its memory would take a ticket all the
 * same, and the phone would call that printed.
 */
export async function needReady(transport: CommunicateSvc, id: string, mayBeFull = false) {
  const state = await askState(transport, id, mayBeFull ? fullMilliseconds : takeMilliseconds)
  if (state === 'stuck') {
    // What it was sent must not come out later, before somebody else's ticket.
    transport.disconnect(id).catch(() => {})
    throw new Error('打印机没有反应，请重启打印机后重试')
  }
  const [trouble, remedy] = troubleIn(state)
  if (trouble) throw new Error(`${trouble}，请${remedy}后重试`)
}

const troubleIn = (state: number) => troubles.find((_, bit) => state & (1 << bit)) ?? []

const silences = {stuck: '打印机没有反应', gone: '打印机断开了连接'}

/** What keeps a printer from finishing what it has taken: one that was switched off has forgotten the rest. */
export async function stopOf(transport: CommunicateSvc, id: string) {
  const isThere = await transport.isConnect(id)
  const state = isThere ? await askState(transport, id, fullMilliseconds).catch(() => 'gone' as const) : 'gone'
  const [trouble, remedy] = typeof state === 'number' ? troubleIn(state) : [silences[state], '看看它']
  return trouble && `${trouble}，可能还没有打完。请${remedy}，等它停下后核对，缺少的再重新打印`
}

function askState(transport: CommunicateSvc, id: string, patience: number): Promise<number | 'stuck'> {
  return new Promise((resolve, reject) => {
    let stopTimer = printHost().after(patience, () => end(() => resolve('stuck')))
    const observer = transport.addNotifyObserver(data => {
      const [state = 0, ...more] = fromBase64(data)
      if (!more.length && state < 16) end(() => resolve(state))
    })
    let isOver = false
    const end = (settle: () => void) => {
      isOver = true
      stopTimer()
      transport.removeNotifyObserver(observer)
      settle()
    }
    const taken = () => {
      if (isOver) return
      stopTimer()
      stopTimer = printHost().after(answerMilliseconds, () => end(() => resolve(0)))
    }
    transport.writeByDevice(transport.connectedDevices.get(id), statusQuery).then(taken, error => {
      if (!isOver) end(() => reject(error))
    })
  })
}
