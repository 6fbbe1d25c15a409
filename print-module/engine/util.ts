import dayjs from 'dayjs'
import {Constants} from './constants'
import {printHost} from './host'

export const isNull = (value: any) => value == null || value.length === 0

/** Takes the empty fields out of the record itself. */
export function filterEmptyValue<T extends object>(record: T): T {
  for (const [key, value] of Object.entries(record)) {
    if (value === '' || value == null) delete record[key as keyof T]
  }
  return record
}

export const sleep = (milliseconds: number) => new Promise<void>(done => void printHost().after(milliseconds, done))

/** Never resolves: to be raced against what may take too long. */
export async function timeoutPromise(seconds = 1): Promise<never> {
  await sleep(seconds * 1000)
  throw new Error(Constants.BLE_CONN_TIME_OUT)
}

export const getNowFormatDate = () => dayjs().format('YYYY-MM-DD HH:mm:ss')

/** A phone has no `crypto`. */
export const uuid = () =>
  'xxxxxxxx-xxxx-4xxx-yxxx-xxxxxxxxxxxx'.replace(/[xy]/g, sign => {
    const digit = Math.floor(Math.random() * 16)
    return (sign === 'x' ? digit : (digit % 4) + 8).toString(16)
  })

export const originOf = (url: string) => /^https?:\/\/[^/?#]+/i.exec(url)?.[0].toLowerCase()

/** Only these addresses are asked for firmware and given reports. */
export const isHttps = (url: unknown): url is string => typeof url === 'string' && /^https:\/\//i.test(url)
