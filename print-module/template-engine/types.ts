import {modelOf} from '../engine/models'

/** Upper case here, unlike in the other engine. */
export enum BTType {
  BLE = 'BLE',
  SPP = 'SPP',
}

export enum PrintType {
  TAG = 'tag',
  BILL = 'bill',
}

/** A printer type as callers hand it over; only its `id` is read. An empty one stands for no model. */
export type TemplatePrinterType = {id?: unknown} | ''

const idOf = (type: TemplatePrinterType) => (type === '' ? undefined : type.id)
export const traitsOf = (type: TemplatePrinterType) => modelOf(idOf(type), 'template')

/** Writes base64. What the flags ask for is up to whoever writes. */
export type Write = (command: string, flag?: boolean, otherFlag?: boolean) => Promise<unknown>
