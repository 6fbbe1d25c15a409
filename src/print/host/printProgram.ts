import {utf8toStringLoose} from '@exodus/bytes/utf8.js'
import {join} from 'print-module/engine/bytes'
import {lanSockets} from '@/platform/lan-sockets'
import {messageOf} from '@/print/relay/lanMessages'
import {TcpType} from '@/print/relay/tcpSvc'

const patience = 5000

/** Asks the print program on a PC for a test page. Answers what it says of itself, or nothing in time. */
export function askPrintProgram(host: string, port: number, sockets = lanSockets): Promise<string | undefined> {
  if (!sockets) throw new Error('浏览器不能连接打印程序，请在手机上测试')
  return new Promise(resolve => {
    const socket = sockets.createConnection({host, port, reuseAddress: true}, () =>
      socket.write(messageOf({tcpType: TcpType.printTest})),
    )
    const end = (answer?: string) => {
      clearTimeout(timer)
      socket.destroy()
      resolve(answer)
    }
    const timer = setTimeout(end, patience)
    let heard: Uint8Array = new Uint8Array()
    socket.on('data', (chunk: Uint8Array) => {
      heard = join([heard, chunk])
      const text = utf8toStringLoose(heard).trim()
      if (isBinding(text)) end(text)
    })
    socket.on('error', () => end())
    socket.on('close', () => end())
  })
}

function isBinding(text: string) {
  try {
    return !!JSON.parse(text).clientId
  } catch {
    return false
  }
}
