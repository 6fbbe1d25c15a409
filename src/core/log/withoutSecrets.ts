const secretField = /^(pwd|captcha|sessionid)$/i
const mentionsSecret = /pwd|captcha|sessionid/i
const secretInAddress = /\b(pwd|captcha|sessionid)=[^&#\s"']*/gi
/** Also in JSON that stands in the midst of a text. */
const secretInText = /((?:pwd|captcha|sessionid)[\\"]*[=:]\s*[\\"]*)[^\\"&,}\s]+/gi

/**
 * A copy for the log: passwords, one-time codes and session ids are left out, however deep they stand, also where a
 * field holds JSON text or an address. All else is as it was.
 */
export function withoutSecrets<T>(value: T): T
export function withoutSecrets(value: any): unknown {
  if (typeof value === 'string') return mentionsSecret.test(value) ? cleanText(value) : value
  if (typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(withoutSecrets)
  if (typeof value.toJSON === 'function') return withoutSecrets(value.toJSON())
  const shown = Object.entries(value).filter(([field]) => !secretField.test(field))
  return Object.fromEntries(shown.map(([field, below]) => [field, withoutSecrets(below)]))
}

function cleanText(text: string): string {
  if (/^\s*[[{"]/.test(text)) {
    try {
      return JSON.stringify(withoutSecrets(JSON.parse(text)))
    } catch {
      // It only looked like JSON.
    }
  }
  return text.replace(secretInText, '$1').replace(secretInAddress, '$1=')
}
