import {crc32, deflateSync} from 'node:zlib'

const number = (value: number) => {
  const bytes = Buffer.alloc(4)
  bytes.writeUInt32BE(value)
  return bytes
}

function part(name: string, content = Buffer.alloc(0)) {
  const body = Buffer.concat([Buffer.from(name), content])
  return Buffer.concat([number(content.length), body, number(crc32(body))])
}

/** Of dots as printers take them, eight a byte: a set one is black, the others let through what lies below. */
export function png(bits: Uint8Array, rowBytes: number): Buffer {
  const height = Math.floor(bits.length / rowBytes)
  const rows = Buffer.alloc((rowBytes + 1) * height) // each row begins with the number of its filter, none
  for (let row = 0; row < height; row++)
    rows.set(bits.subarray(row * rowBytes, (row + 1) * rowBytes), row * (rowBytes + 1) + 1)
  return Buffer.concat([
    Buffer.from('89504e470d0a1a0a', 'hex'),
    part('IHDR', Buffer.concat([number(rowBytes * 8), number(height), Buffer.of(1, 3, 0, 0, 0)])),
    part('PLTE', Buffer.of(255, 255, 255, 0, 0, 0)),
    part('tRNS', Buffer.of(0, 255)),
    part('IDAT', deflateSync(rows)),
    part('IEND'),
  ])
}
