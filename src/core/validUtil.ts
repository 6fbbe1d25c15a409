const isPhoneNumber = (text: string) => /^1[0-9]{10}$/.test(text)

/** Takes spaces, hyphens and the country code away. */
function getRealPhone(text: string) {
  const bare = text.replace(/[-\s]/g, '')
  return bare.length > 11 && bare.startsWith('+') ? bare.slice(-11) : bare
}

const isHexColor = (text?: string) => /^#([0-9a-f]{3}|[0-9a-f]{6})$/i.test(text ?? '')

/** #fff with 0.5 is rgba(255,255,255,0.5). What is no such colour comes back in lower case. */
function hexToRGBA<T extends string | undefined>(text: T, alpha: number) {
  const color = text?.toLowerCase()
  if (!color || !isHexColor(color)) return color
  const digits = color.length === 4 ? color.slice(1).replace(/./g, '$&$&') : color.slice(1)
  const [red, green, blue] = [0, 2, 4].map(place => Number.parseInt(digits.slice(place, place + 2), 16))
  return `rgba(${red},${green},${blue},${alpha})`
}

/** Decimal places of quantities. */
export const getNumRound = () => 2

/** Stars for whoever may not see the value. */
export const withPermissionValue = <T>(value: T, allowed: unknown): T | string => (allowed ? value : '***')

/** Checks and formats of what users type. */
const validUtil = {
  isPhoneNumber,
  getRealPhone,
  isPhoneValid: (text: string) => isPhoneNumber(getRealPhone(text)),
  isNumberOrChar: (text: string) => /^[A-Za-z0-9]+$/.test(text),
  isPureNumber: (text: string) => /^[0-9]*$/.test(text),
  isEmpty: (text?: string | null) => !text?.trim(),
  isIDCard: (text: string) => /^([0-9]{15}|[0-9]{17}[0-9Xx])$/.test(text),
  /** Up to a hundred million, either way. A text counts as the number it begins with. */
  isMoneyOnLimited: (value: number | string) => Math.abs(Number.parseFloat(String(value))) <= 100_000_000,
  /** Hides the middle of a mobile number. */
  showPhone: (text: string) => text.replace(/^([0-9]{3})[0-9]{4}(?=[0-9])/, '$1****'),
  getNumRound,
  hexToRGBA,
  isHexColor,
}

export default validUtil
