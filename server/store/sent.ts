import validUtil from '@/core/validUtil'
import type {Row} from './db'
import {short, toInt} from './num'
import {Refusal} from './refusal'

export const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/** What a request has sent: anything may stand in it, so it is read through these methods only. */
export class Sent {
  constructor(readonly fields: Record<string, unknown>) {}

  has(key: string) {
    const value = this.fields[key]
    return value != null && value !== ''
  }
  /** '' when absent. */
  text(key: string): string {
    return this.raw(key).trim()
  }
  /** With its blanks: a password, or what is to be printed. */
  raw(key: string): string {
    const value = this.fields[key]
    if (value == null) return ''
    if (typeof value === 'object') throw new Refusal(`${key}格式有误`)
    return String(value)
  }
  int(key: string): number {
    return this.has(key) ? toInt(this.text(key), 0, key) : 0
  }
  /** 0 when absent. */
  id(key: string): number {
    return idFrom(this.fields[key])
  }
  /** A comma list or an array. */
  ids(key: string): number[] {
    return idsFrom(this.fields[key])
  }
  /** States and types, of which 0 is one: a comma list or an array. */
  codes(key: string): number[] {
    const value = this.fields[key]
    if (value == null || value === '') return []
    const parts = Array.isArray(value) ? value : String(value).split(',')
    return [...new Set(parts.map(part => new Sent({[key]: part}).int(key)))]
  }
  /** 1, "1", true or "true". */
  is(key: string): boolean {
    return ['1', 'true'].includes(this.text(key))
  }
  /** A mobile number, however it was typed. */
  mobile(key: string): string {
    const mobile = validUtil.getRealPhone(this.text(key))
    if (!validUtil.isPhoneNumber(mobile)) throw new Refusal('请输入有效的手机号')
    return mobile
  }
  part(key: string): Sent {
    const value = this.fields[key]
    if (!isObject(value)) throw new Refusal(`缺少${key}`)
    return new Sent(value)
  }
  /** An array of objects; empty when absent. */
  list(key: string): Sent[] {
    const value = this.fields[key] ?? []
    if (!Array.isArray(value) || !value.every(isObject)) throw new Refusal(`${key}格式有误`)
    return value.map(item => new Sent(item))
  }
}

export function idFrom(value: unknown): number {
  if (value == null || value === '') return 0
  if (typeof value === 'object' || !/^\d{1,15}$/.test(String(value))) throw new Refusal(`编号有误：${short(value)}`)
  return Number(value)
}

export function idsFrom(value: unknown): number[] {
  if (value == null || value === '') return []
  const parts = Array.isArray(value) ? value : String(value).split(',')
  return [...new Set(parts.map(idFrom).filter(id => id > 0))]
}

/** The fields of a request, with those of `jsonParam` (an object, or its text) laid over them. */
export function sentBy({jsonParam, ...fields}: Row): Sent {
  const param = typeof jsonParam === 'string' && jsonParam ? parsed(jsonParam) : jsonParam
  refuseUnreadable([fields, param])
  if (isObject(param)) return new Sent({...fields, ...param})
  // Some operations send a plain list: `sent.list('jsonParam')`.
  return new Sent(param == null ? fields : {...fields, jsonParam: param})
}

/** Of all lines together: far more than any form has. */
const mostFormFields = 1_000_000

/**
 * A form leaves out what is empty, and says beside it which fields it has (`details.num` those of its lines). These are null
 * from here on, and only what it doesn't have is absent.
 */
export function withEmptyFields(sent: Sent): Sent {
  if (!sent.has('formFields')) return sent
  const fields = structuredClone(sent.fields)
  let count = 0
  const fill = (part: unknown, path: string[]) => {
    if (++count > mostFormFields) throw new Refusal('请求格式有误')
    const [name = '', ...below] = path
    if (Array.isArray(part)) for (const line of part) fill(line, path)
    else if (!isObject(part) || !name || name in Object.prototype) return
    else if (below.length) fill(part[name], below)
    else part[name] ??= null
  }
  for (const name of sent.text('formFields').split(',')) fill(fields, name.split('.'))
  return new Sent(fields)
}

/** Whoever reads a value may turn it into text: endless nesting or a `toString` of its own would break that. */
function refuseUnreadable(value: unknown, depth = 0) {
  if (typeof value !== 'object' || value === null) return
  if (depth > 20 || Object.hasOwn(value, 'toString')) throw new Refusal('请求格式有误')
  for (const part of Object.values(value)) refuseUnreadable(part, depth + 1)
}

function parsed(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    throw new Refusal('jsonParam格式有误')
  }
}
