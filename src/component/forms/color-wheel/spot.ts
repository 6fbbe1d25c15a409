import validUtil from '@/core/validUtil'

/** A colour by its place on the wheel, from -1 to 1 each way: its hue goes round, the strong ones are at the rim. */
export type Spot = {
  x: number
  y: number
  /** From 0, which is black, to 1. */
  light: number
}

const hueAt = ({x, y}: Pick<Spot, 'x' | 'y'>) => Math.atan2(y, x)

/** Beyond the rim nothing is stronger. */
export function onWheel(x: number, y: number) {
  const length = Math.max(1, Math.hypot(x, y))
  return {x: x / length, y: y / length}
}

/** Where a finger comes down: the middle of the wheel is white, which no finger would hit as a single point. */
export function touched(x: number, y: number) {
  return Math.hypot(x, y) < 0.1 ? {x: 0, y: 0} : onWheel(x, y)
}

export function hexOf(spot: Spot): string {
  const sixth = (hueAt(spot) / Math.PI) * 3
  const channels = [5, 3, 1].map(start => {
    const place = (start + sixth + 6) % 6
    const missing = Math.max(0, Math.min(place, 4 - place, 1)) * Math.hypot(spot.x, spot.y)
    return Math.round(spot.light * (1 - missing) * 255)
  })
  return `#${channels.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
}

export function spotOf(hex: string): Spot {
  const [red = 0, green = 0, blue = 0] = validUtil.hexToRGBA(hex, 1)?.match(/\d+/g)?.map(Number) ?? []
  const most = Math.max(red, green, blue)
  const range = most - Math.min(red, green, blue)
  if (!range) return {x: 0, y: 0, light: most / 255}
  const sixth =
    most === red ? (green - blue) / range : most === green ? 2 + (blue - red) / range : 4 + (red - green) / range
  const angle = (sixth * Math.PI) / 3
  const strength = range / most
  return {x: strength * Math.cos(angle), y: strength * Math.sin(angle), light: most / 255}
}
