import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {type LanServer, type LanSocket, type LanSockets, lanSockets} from '@/platform/lan-sockets'
import {MessageReader, messageOf} from './lanMessages'
import {MqttLogUtl} from './log'

export const SERVER_PORT = 36666

export enum TcpType {
  disconnectPrinter = 'disconnectPrinter',
  getPrinterInfo = 'getPrinterInfo',
  printTest = 'printTest',
  doPrint = 'doPrint',
}

/** No name means all printers. */
export type ReleaseRequest = {macOrName?: string}
type Releasing = {disConnectPrinter: (request: ReleaseRequest) => unknown}

/** The printers that this phone holds, as the server and other phones are told of them. */
export const heldPrinters = () => [...(TamroPrintSvc.getInstance().communicateSvc?.connectedDevices.values() ?? [])]

const networkOf = (address = '') => address.replace(/^::ffff:/, '').replace(/[.:][^.:]*$/, '')

/** Phones of one network ask each other to let a printer go. Anybody else who reaches the port is not heard. */
export class TcpSvc {
  private static instance?: TcpSvc
  static getInstance() {
    TcpSvc.instance ??= new TcpSvc()
    return TcpSvc.instance
  }

  private server?: LanServer
  private callBack?: Releasing

  constructor(
    private sockets: LanSockets | undefined = lanSockets,
    readonly port = SERVER_PORT,
  ) {}

  startSocket(callBack?: Releasing) {
    if (this.server) return
    this.callBack = callBack ?? this.callBack
    if (!this.sockets) return MqttLogUtl.i('浏览器中没有局域网连接，其他手机不能请求释放打印机')
    const server = this.sockets.createServer(socket => this.serve(socket))
    this.server = server
    server.on('error', error => {
      MqttLogUtl.e(`tcp server error ${error}`)
      if (this.server === server) this.server = undefined
    })
    server.on('close', () => MqttLogUtl.i('tcp server close'))
    server.listen({port: this.port, host: '0.0.0.0'})
  }
  disconnectSocket() {
    if (!this.server) return
    MqttLogUtl.i('停止 tcp')
    this.server.close()
    this.server = undefined
  }
  reStartSocket() {
    MqttLogUtl.i('重连 tcp')
    this.startSocket()
  }

  private serve(socket: LanSocket) {
    socket.on('error', error => MqttLogUtl.i(`tcp 连接断开 ${error}`))
    if (networkOf(socket.remoteAddress) !== networkOf(socket.localAddress)) return socket.destroy()
    const reader = new MessageReader()
    let last: Promise<unknown> = Promise.resolve()
    socket.on('data', (chunk: Uint8Array) => {
      try {
        for (const message of reader.read(chunk)) last = last.then(() => this.handle(message, socket))
      } catch (error) {
        MqttLogUtl.i(`tcp ${error}`)
        socket.destroy()
      }
    })
  }

  private async handle(text: string, socket: LanSocket) {
    if (!text.includes('tcpType')) return MqttLogUtl.i(`不是 JSON 格式，不包含tcpType ${text}`)
    try {
      const {tcpType, macOrName} = JSON.parse(text)
      MqttLogUtl.i(`tcp 收到 ${tcpType} ${macOrName ?? ''}`)
      if (tcpType === TcpType.disconnectPrinter) await this.callBack?.disConnectPrinter({macOrName})
      if (tcpType === TcpType.getPrinterInfo) socket.write(messageOf(heldPrinters()))
    } catch (error) {
      MqttLogUtl.i(`解析打印数据失败 ${error}`)
    }
  }

  /** Asks other phones: "192.168.1.7:36666?JV98-01". Nobody waits for what they do. */
  async askToRelease(addresses: string[], ownAddress?: string) {
    if (!this.sockets) return MqttLogUtl.i('浏览器中没有局域网连接，不能请求其他手机释放打印机')
    for (const address of addresses) {
      const [place = '', macOrName] = address.split('?')
      const [host = '', port] = place.split(':')
      if (host === ownAddress) MqttLogUtl.i(`自己ip不执行断开，selfIpAddress = ${host}`)
      else if (host)
        this.send({host, port: Number(port) || SERVER_PORT}, {tcpType: TcpType.disconnectPrinter, macOrName})
    }
  }
  private send(place: {host: string; port: number}, message: object) {
    MqttLogUtl.i(`发送断开其它打印机指令 ${JSON.stringify(message)}`)
    const socket = this.sockets?.createConnection({...place, reuseAddress: true}, () => {
      MqttLogUtl.i(`tcp client 连接成功 ${place.host}`)
      socket?.end(messageOf(message))
    })
    socket?.on('error', error => MqttLogUtl.i(`tcp client error ${place.host} ${error}`))
  }
}
