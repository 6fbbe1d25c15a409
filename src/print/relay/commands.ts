import {printMd} from 'print-module/engine/telemetry'
import {MqttLogUtl} from './log'
import type {Schedule} from './schedule'
import {heldPrinters, type ReleaseRequest} from './tcpSvc'

export enum MqttMsgType {
  doPrint = 'PRINT',
  disconnectPrinter = 'DISCONNECT',
  uploadLogs = 'UPLOADLOG',
}

/** Something to print that was sent to this phone's printer. */
export type RelayJob = {
  /** 1 is a bill; others are printer commands. */
  sceneType?: number
  content?: string
  macOrName?: string
  globalId?: string
  reTry?: boolean
  /** Whose phone has sent it. */
  fromClientDeviceNo?: string
  /** When the server has sent it, and for how long it holds. */
  time?: number
  requireTimes?: number
  checkTime?: boolean
}
export type Command = {command_name?: string; paras?: {globalId?: string; content?: RelayJob; day?: number}}
type Result = {exec: 1 | 2 | 3; msg: string}

export type Obeying = {
  printByData: (job: RelayJob) => unknown
  disConnectPrinter: (request: ReleaseRequest) => unknown
  uploadLogFile: (count: number) => unknown
}

export const accepted: Result = {exec: 1, msg: ''}

export function readCommand(text: string): Command | undefined {
  try {
    const command: Command = JSON.parse(text)
    MqttLogUtl.i(`mqtt 收到 ${command.command_name} ${command.paras?.globalId}`)
    return command
  } catch (error) {
    MqttLogUtl.i(`mqtt 收到的不是 JSON ${error}`)
    return undefined
  }
}

/** What the server wants of this phone during one session. */
export class Commands {
  private answers = new Map<string, Result>()

  constructor(
    private schedule: Schedule,
    private callBacks: Obeying,
  ) {}

  /** The network may bring a command twice: it is carried out once. Sent anew, it has another time. */
  answerTo(topic: string, command: Command): Result {
    const {globalId, content} = command.paras ?? {}
    const key = [topic, command.command_name, globalId, content?.globalId, content?.time].join(' ')
    const known = globalId && this.answers.get(key)
    if (known) return known
    const result = this.obey(command)
    this.answers.set(key, result)
    return result
  }

  /** Hands a command on, unless it can't be carried out here or comes too late. */
  private obey({command_name, paras = {}}: Command): Result {
    const {content = {}, day = 0} = paras
    const {macOrName = ''} = content
    const isPrint = command_name === MqttMsgType.doPrint
    if (isPrint) {
      const {content: _, ...job} = content
      printMd('mqttOnMessage', {commandName: command_name, ...job})
    } else if (command_name !== MqttMsgType.disconnectPrinter) {
      if (command_name === MqttMsgType.uploadLogs) this.callBacks.uploadLogFile(day)
      else MqttLogUtl.i(`mqtt message 未定义的指令 ${command_name} 回调onReceivedMessage处理`)
      return accepted
    }
    const held = JSON.stringify(heldPrinters()).toLowerCase()
    if (isPrint && !(macOrName && held.includes(macOrName.toLowerCase())))
      return {exec: 3, msg: `打印机未连接当前链接 ${held}`}
    if (this.isTooOld(content)) return {exec: 2, msg: `接受超时 ${this.schedule.startServerTime}`}
    // The mark of a printer's Bluetooth LE side is no part of its name.
    const job = {...content, macOrName: macOrName.includes(':') ? macOrName : macOrName.replace(/L$/, '')}
    if (isPrint) this.callBacks.printByData(job)
    else this.callBacks.disConnectPrinter(job)
    return accepted
  }

  private isTooOld({checkTime, time = 0, requireTimes = 0}: RelayJob) {
    if (!checkTime) return false
    const {serverTime} = this.schedule
    MqttLogUtl.i(`当前服务端时间: ${serverTime} 数据下发时间: ${time} 超时时间：${requireTimes}`)
    if (serverTime - time <= requireTimes) return false
    this.schedule.pairClock().catch(error => MqttLogUtl.i(`servertime ${error.message}`))
    return true
  }
}
