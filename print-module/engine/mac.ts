import {fromBase64, toHex} from './bytes'
import type {PrinterDevice} from './types'

/** A printer tells its Bluetooth address at the end of its maker's data. Empty where it doesn't. */
export function getMacByDevice(device?: PrinterDevice): string {
  const digits = toHex(fromBase64(device?.manufacturerData ?? ''))
  return digits.length > 12 ? (digits.slice(-12).match(/../g) ?? []).join(':') : ''
}
