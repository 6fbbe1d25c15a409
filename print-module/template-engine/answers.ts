import {fromBase64, toHex} from '../engine/bytes'
import {printHost} from '../engine/host'
import {statusQuery} from '../engine/printerState'
import {LogUtl} from './log'
import {TemplateCommandSvc} from './templateCommandSvc'
import type {TemplateCommunicateSvc} from './templateCommunicateSvc'
import type {Write} from './types'

export type PrinterState = {state: number; val: string}

/** What the printer sends back first that is an answer; nothing when it takes too long. */
function answerOf(transport: TemplateCommunicateSvc, milliseconds: number, isAnswer = (_bytes: Uint8Array) => true) {
  return new Promise<Uint8Array | undefined>(resolve => {
    const end = (answer?: Uint8Array) => {
      transport.removeNotifyObserver(key)
      stopTimer()
      resolve(answer)
    }
    const key = transport.addNotifyObserver(data => {
      const bytes = fromBase64(data)
      if (isAnswer(bytes)) end(bytes)
    })
    const stopTimer = printHost().after(milliseconds, () => end())
  })
}

/** What the printer lacks, if anything. It tells nothing about whether the printer can be written to. */
export async function askState(transport: TemplateCommunicateSvc): Promise<PrinterState> {
  const answer = answerOf(transport, 300)
  transport.write(statusQuery).catch(error => LogUtl.e(`打印机状态查询失败 ${error.message}`))
  const bytes = await answer
  return bytes ? TemplateCommandSvc.printerStateCheck(toHex(bytes)) : {state: -1, val: '获取状态超时'}
}

/** Resolves when the printer has printed all that it got, or when it doesn't say so in time. */
export async function waitUntilPrinted(transport: TemplateCommunicateSvc, write: Write, milliseconds: number) {
  const n = Math.floor(Math.random() * 8)
  const answer = answerOf(transport, milliseconds, bytes => toHex(bytes) === `530${n}`)
  await write(TemplateCommandSvc.sprtPrintCheck(n), true)
  if (await answer) LogUtl.i(`接收到打印机响应：${n}`)
}
