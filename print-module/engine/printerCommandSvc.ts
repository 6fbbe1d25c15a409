import {cut, fromBase64, fromHex, join, toBase64, toGb18030, toUtf8} from './bytes'
import {type Builders, handing} from './commands/builders'
import {cpcl} from './commands/cpcl'
import {choices, esc} from './commands/esc'
import {tsc} from './commands/tsc'

type Write = (base64: string, isCommand: true) => unknown

const inBase64 = (bytes: Uint8Array) => toBase64(bytes)
const piecesOf = (bytes: Uint8Array, size: number) => cut(bytes, size).map(inBase64)

const firmwareHead = 20

/** With `hasHead` the first bytes go in a packet of their own. Less than these is no firmware. */
function splitFirmwarmCommand(base64: string, size = 128, hasHead = false) {
  const firmware = fromBase64(base64)
  if (firmware.length < firmwareHead) return []
  const start = hasHead ? firmwareHead : 0
  return [...piecesOf(firmware.subarray(0, start), firmwareHead), ...piecesOf(firmware.subarray(start), size)]
}

/** Label commands go out as soon as they are built. */
function writing<C extends Builders>(commands: C) {
  let write: Write | undefined
  const send = (bytes: Uint8Array) => {
    if (!write) throw new Error('CPCL.config has been given no write function yet')
    return write(toBase64(bytes), true)
  }
  return {
    ...handing(commands, send),
    config(options: {write: Write}) {
      write = options.write
    },
  }
}

/**
 * Each command in base64. Whoever builds many takes the builders in `commands/` and encodes what they give, joined, once.
 */
export function commandSvc<E extends typeof esc, C extends typeof cpcl>(escCommands: E, cpclCommands: C) {
  const receipt = handing(escCommands, inBase64)
  const TscConfig = {width: 60, height: 40, gap: 2, direction: 0, referenceX: 30, referenceY: 30}
  return {
    esc: {
      ...receipt,
      ...choices(receipt),
      split: (base64: string, size = 120) => piecesOf(fromBase64(base64), size),
      commandLength: (text: string) => toUtf8(text).length,
      splitFirmwarmCommand,
    },
    TscConfig,
    TSC: {
      ...handing(tsc, (text: string) => toBase64(toGb18030(text))),
      config: (values: Partial<typeof TscConfig>) => Object.assign(TscConfig, values),
    },
    CPCL: writing(cpclCommands),
    NativePrint: {
      hexStr: (hex: string) => toBase64(fromHex(hex)),
      /** In one piece with a size of -1. */
      hexStrToBase64Arr: (hex: string, size: number) =>
        size === -1 ? [toBase64(fromHex(hex))] : piecesOf(fromHex(hex), size),
    },
    concat: (...base64s: string[]) => toBase64(join(base64s.map(base64 => fromBase64(base64)))),
    /** Asks the printer to answer with `n` when it has printed. */
    sprtPrintCheck: (n: number) => toBase64(Uint8Array.of(0x10, 0x07, n)),
  }
}

export const PrinterCommandSvc = commandSvc(esc, cpcl)
