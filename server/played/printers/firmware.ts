import {crc32} from 'node:zlib'

/** What the printers have when the server starts, and what there is for them. */
export const [delivered, newest] = ['V1.06', 'V1.07']
const headLength = 20
const length = 40_000

/** It begins with its mark, its length, its version and a checksum. */
export const startsFirmware = Buffer.of(0x1f, 0x46)

export function firmwareOf(version: string): Buffer {
  const content = Buffer.from(Array.from({length}, (_, i) => (i * i) % 251))
  const head = Buffer.alloc(headLength)
  startsFirmware.copy(head)
  head.writeUInt32LE(content.length, 4)
  head.write(version, 8)
  head.writeUInt32LE(crc32(content), 16)
  return Buffer.concat([head, content])
}

/** Of what follows the mark. */
export function readHead(rest: Buffer) {
  const head = Buffer.concat([startsFirmware, rest])
  return {
    length: head.readUInt32LE(4),
    version: head.toString('latin1', 8, 16).replace(/\0+$/, ''),
    isWhole: (content: Uint8Array) => crc32(content) === head.readUInt32LE(16),
  }
}
export const restOfHead = headLength - startsFirmware.length
