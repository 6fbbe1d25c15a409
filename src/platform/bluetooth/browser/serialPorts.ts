import {Constants} from 'print-module/engine/constants'
import type {PrinterDevice} from 'print-module/engine/types'
import {choose, failWith, notChosen} from './choose'
import type {Heard, Links} from './links'

type SerialPort = EventTarget & {
  open: (options: {baudRate: number}) => Promise<void>
  close: () => Promise<void>
  readable: ReadableStream<Uint8Array>
  writable: WritableStream<Uint8Array>
}
type Line = {write: (bytes: Uint8Array) => Promise<void>; close: () => Promise<void>}

/** Classic Bluetooth in a browser: a paired printer is a serial port of the computer. */
export class SerialPorts implements Links {
  /** The place is the id. */
  private ports: SerialPort[] = []
  private lines = new Map<string, Line>()

  constructor(private heard: Heard) {}

  async search() {
    const {serial} = navigator as any
    const port: SerialPort | undefined = await choose(serial && (() => serial.requestPort()))
    if (!port) return []
    if (!this.ports.includes(port)) this.ports.push(port)
    return [deviceAt(this.ports.indexOf(port))]
  }

  async connect(id: string) {
    const port = this.ports[Number(id)]
    if (!port) throw notChosen()
    await this.disconnect(id) // it may still be closing
    await port.open({baudRate: 9600}).catch(failWith(Constants.DEVICE_CONN_FAIL_TITLE))
    const reader = port.readable.getReader()
    const writer = port.writable.getWriter()
    const reading = this.read(id, reader).finally(async () => {
      reader.releaseLock()
      writer.releaseLock()
      await port.close().catch(() => {}) // it may be gone
      this.lines.delete(id)
      this.heard.dropped(id)
    })
    this.lines.set(id, {
      write: bytes => writer.write(bytes),
      close: () =>
        reader.cancel().then(
          () => reading,
          () => reading, // it was closing already
        ),
    })
    return deviceAt(Number(id))
  }

  /** Ends when the port is closed or out of reach. */
  private async read(id: string, reader: ReadableStreamDefaultReader<Uint8Array>) {
    const next = () => reader.read().catch(() => undefined)
    for (let part = await next(); part?.value; part = await next()) this.heard.data(id, part.value)
  }

  async write(id: string, bytes: Uint8Array) {
    const line = this.lines.get(id)
    if (!line) throw notChosen()
    await line.write(bytes).catch(failWith('数据传输失败'))
  }
  async disconnect(id: string) {
    await this.lines.get(id)?.close()
  }
}

/** A port has no name; this one passes for a printer's. */
const deviceAt = (place: number): PrinterDevice => ({id: String(place), name: `SPP-串口${place + 1}`})
