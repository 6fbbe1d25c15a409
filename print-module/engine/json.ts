import {printHost} from './host'

/** An error has no fields of its own to show, or whole requests in them. */
const readable = (_key: string, field: any) =>
  field instanceof Error ? {message: field.message, code: (field as {code?: unknown}).code} : field

/** A copy to hand to others, without what only the host and its server may know. */
export function withoutSecrets<T>(value: T): T {
  const text = JSON.stringify(value, readable)
  return text === undefined ? value : printHost().withoutSecrets(JSON.parse(text))
}

/** Of JSON text from outside, an empty record where it can't be read. */
export function recordIn(text?: string): Record<string, any> {
  try {
    return JSON.parse(text || '{}') ?? {}
  } catch {
    return {}
  }
}

/** JSON for logs. */
export const logJson = (value: unknown): string => JSON.stringify(withoutSecrets(value)) ?? 'undefined'
