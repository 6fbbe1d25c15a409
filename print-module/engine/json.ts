const isSecret = (key: string) => /^(sessionid|pwd)$/i.test(key)
/** In an address, or in JSON that is itself a text. */
const secretInText = /((?:sessionid|pwd)[\\"]*[=:]\s*[\\"]*)[^\\"&,}\s]+/gi

function shown(value: any) {
  if (typeof value === 'string') return value.replace(secretInText, '$1')
  // An error has no fields of its own to show, or whole requests in them.
  return value instanceof Error ? {message: value.message, code: (value as {code?: unknown}).code} : value
}

/** JSON for logs, without sessions and passwords at any depth. */
export const logJson = (value: unknown): string =>
  JSON.stringify(value, (key, field) => (isSecret(key) ? undefined : shown(field))) ?? 'undefined'

/** A copy to hand to others. */
export const withoutSecrets = <T>(value: T): T => JSON.parse(logJson(value))
