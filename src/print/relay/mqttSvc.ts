import mqtt, {type MqttClient} from 'mqtt'
import {printMd} from 'print-module/engine/telemetry'
import {MqttDeviceEventEmitterType} from 'print-module/engine/types'
import {throttled} from 'print-module/service/throttled'
import {DeviceEventEmitter} from 'react-native'
import {accepted, type Command, Commands, type Obeying, readCommand} from './commands'
import {MqttLogUtl} from './log'
import {type ConnectInfo, type RelayProduct, Schedule} from './schedule'
import {heldPrinters, SERVER_PORT, TcpSvc} from './tcpSvc'

export type RelayCallBacks = Obeying & {
  /** The server has heard of this phone again after it had not. */
  onRecovered?: () => unknown
  onMqttConnect?: (broker: {server: string}) => unknown
  onMqttOffLine?: (broker: {server: string}) => unknown
  onFailure?: (failure: {server: string; msg: string}) => unknown
  /** Of each command, also of those that the relay doesn't know. */
  onReceivedMessage?: (news: {topic: string; message: string; packet: object; server: string}) => unknown
}

const topicsOf = (userName: string) => `$oc/devices/${userName}/sys/`
const usualLoopSeconds = 30

/** Lets the printer of this phone print for others: the server sends jobs for it over a message broker. */
export class MqttSvc {
  private static instance?: MqttSvc
  static getInstance() {
    MqttSvc.instance ??= new MqttSvc()
    return MqttSvc.instance
  }

  private schedule?: Schedule
  private callBacks?: RelayCallBacks
  private client?: MqttClient
  private connectInfo?: ConnectInfo
  private startupTime = 0
  private loopSeconds = usualLoopSeconds
  private loop?: ReturnType<typeof setInterval>
  private ownAddress?: string
  private isQuiet = false
  private hasFailed = false
  private listener?: {remove: () => void}
  private commands?: Commands

  constructor(private tcpSvc = TcpSvc.getInstance()) {}

  /** Begins anew for another session, and after a failed start. */
  async init(product: RelayProduct, callBacks: RelayCallBacks) {
    if (this.schedule?.product.sessionId === product.sessionId) return
    this.stop()
    const schedule = new Schedule(product)
    this.schedule = schedule
    this.callBacks = callBacks
    this.commands = new Commands(schedule, callBacks)
    try {
      const {connectInfo, loopSeconds} = await schedule.connect()
      await schedule.pairClock()
      if (this.schedule !== schedule) return // signed out meanwhile
      const {password: _, ...told} = connectInfo
      printMd('printScheduleInit', {connectInfo: told, loopSeconds})
      this.loopSeconds = loopSeconds || usualLoopSeconds
      this.tcpSvc.startSocket(callBacks)
      this.listener = DeviceEventEmitter.addListener(MqttDeviceEventEmitterType.MqttUpdateIpAddr, () => {
        MqttLogUtl.i('蓝牙状态发生变化，更新数据')
        this.updateIpAddr()
      })
      this.open(connectInfo)
      if (this.isQuiet) this.rest()
      else this.startLoop()
      this.updateIpAddr()
    } catch (error) {
      if (this.schedule === schedule) this.schedule = undefined
      throw error
    }
  }

  /** Nothing of this session goes on. */
  stop() {
    this.rest()
    this.client = undefined
    this.listener?.remove()
    this.schedule = undefined
    this.isQuiet = false
  }

  /** The app has left the screen. */
  disconnectMqtt() {
    if (!this.schedule) return
    MqttLogUtl.i('停止 mqtt，上报打印设备空')
    printMd('disconnectMqtt')
    this.isQuiet = true
    this.updateIpAddr()
    this.rest()
  }
  private rest() {
    this.stopLoop()
    this.client?.end()
    this.tcpSvc.disconnectSocket()
  }
  reConnectMqtt() {
    if (!this.schedule || !this.isQuiet) return
    MqttLogUtl.i('mqtt 重连')
    printMd('reConnectMqtt')
    this.isQuiet = false
    if (!this.client) return // it is only starting
    this.startLoop()
    this.client.reconnect()
    this.tcpSvc.reStartSocket()
  }
  scheduleUpdate() {
    if (!this.schedule) return
    printMd('scheduleUpdate')
    this.updateIpAddr()
  }
  private startLoop() {
    this.stopLoop()
    this.loop = setInterval(() => this.updateIpAddr(), this.loopSeconds * 1000)
  }
  private stopLoop() {
    clearInterval(this.loop)
  }

  disconnectPrinter(addresses: string[]) {
    printMd('disconnectPrinter', {tcpClientInfos: addresses})
    return this.tcpSvc.askToRelease(addresses, this.ownAddress)
  }

  /** Calls that come close together make one request, which tells how it is by then. */
  updateIpAddr = throttled(5000, () => void this.update())

  private async update() {
    const {schedule} = this
    if (!schedule) return
    try {
      this.ownAddress = await schedule.update(this.isQuiet ? [] : heldPrinters(), SERVER_PORT, this.ownAddress)
      if (this.hasFailed && schedule === this.schedule) this.callBacks?.onRecovered?.()
      this.hasFailed = false
    } catch (error) {
      if (schedule !== this.schedule) return
      MqttLogUtl.i(`上报失败,断开所有打印机 ${(error as Error).message}`)
      this.hasFailed = true
      this.callBacks?.disConnectPrinter({macOrName: ''})
    }
  }

  private open(connectInfo: ConnectInfo) {
    const {server, userName, clientId, password} = connectInfo
    this.connectInfo = connectInfo
    this.startupTime = Date.now()
    // As safe as the way to the app's own server.
    const scheme = this.schedule?.product.printUrl.startsWith('http:') ? 'ws' : 'wss'
    const client = mqtt.connect(`${scheme}://${server}/mqtt`, {
      clientId,
      username: userName,
      password,
      keepalive: 55,
      clean: false,
      reconnectPeriod: 1000,
      reconnectOnConnackError: true,
      connectTimeout: 3000,
    })
    this.client = client
    const topics = topicsOf(userName)
    client.on('connect', () => {
      MqttLogUtl.i(`mqtt 连接成功 ${server}`)
      client.subscribe(`${topics}messages/down`)
      this.tell(() => this.callBacks?.onMqttConnect?.({server}))
      this.updateIpAddr() // a server that was away has forgotten this phone's printers
    })
    client.on('offline', () => {
      MqttLogUtl.i(`mqtt offline ${server}`)
      this.tell(() => this.callBacks?.onMqttOffLine?.({server}))
    })
    client.on('error', ({message: msg}) => {
      MqttLogUtl.i(`mqtt error ${server} ${msg}`)
      this.tell(() => this.callBacks?.onFailure?.({server, msg}))
    })
    client.on('message', (topic, payload, packet) => {
      if (client !== this.client) return // for whoever was signed in before
      const message = String(payload).replaceAll('\\\\', '\\')
      this.tell(() => {
        const command = readCommand(message)
        const result = command && this.commands?.answerTo(topic, command)
        if (!result) return
        this.responseMessage(topic, command, server, result)
        if (result.exec === 1) this.callBacks?.onReceivedMessage?.({topic, message, packet, server})
      })
    })
  }
  /** Where a host, or a command, is at fault, the connection goes on. */
  private tell(news: () => void) {
    try {
      news()
    } catch (error) {
      MqttLogUtl.i(`mqtt ${error}`)
    }
  }

  /** Says what became of a command that came on this topic. */
  responseMessage(topic: string, {command_name, paras}: Command, server: string, result = accepted) {
    const {connectInfo} = this
    if (server !== connectInfo?.server) return
    const globalId = paras?.globalId
    const id = topic.split('request_id=')[1] ?? globalId
    MqttLogUtl.i(`mqtt 回复 ${command_name} ${globalId} ${result.exec}`)
    const told = {globalId, printResult: result, success: true}
    this.client?.publish(
      `${topicsOf(connectInfo.userName)}commands/response/request_id=${id}`,
      JSON.stringify({result_code: 0, response_name: command_name, paras: told}),
    )
  }

  /** Tells the broker how long this phone has taken part, and what else it is to know. */
  publishMessageAll(more: object = {}, server = this.connectInfo?.server) {
    const {connectInfo, startupTime} = this
    if (!connectInfo || server !== connectInfo.server) return
    const properties = {runTime: Date.now() - startupTime, startupTime, ...more}
    const report = JSON.stringify({services: [{service_id: 'DeviceInfo', properties}]})
    MqttLogUtl.i(`mqtt 上报 ${server}`)
    this.client?.publish(`${topicsOf(connectInfo.userName)}properties/report`, report)
  }
}
