import {utf8toStringLoose} from '@exodus/bytes/utf8.js'
import {join} from 'print-module/engine/bytes'

/** Ends each message: a blank and a line feed. A line feed alone is a part of it. */
export const messageEnd = ' \n'
const [blank, lineFeed] = [0x20, 0x0a]
const longest = 65_536

export const messageOf = (message: object) => JSON.stringify(message) + messageEnd

/** Puts the messages of one connection together again, however they are cut on their way. */
export class MessageReader {
  private rest: Uint8Array = new Uint8Array()

  /** The messages that have ended by now. Fails where one never ends. */
  read(chunk: Uint8Array): string[] {
    const bytes = join([this.rest, chunk])
    const messages: string[] = []
    let start = 0
    for (let i = 1; i < bytes.length; i++) {
      if (bytes[i] !== lineFeed || bytes[i - 1] !== blank || i - 1 < start) continue
      if (i - 1 > start) messages.push(utf8toStringLoose(bytes.subarray(start, i - 1)))
      start = i + 1
    }
    this.rest = bytes.slice(start)
    if (this.rest.length > longest) throw new Error('message too long')
    return messages
  }
}
