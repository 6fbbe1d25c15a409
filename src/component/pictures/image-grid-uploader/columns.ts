import {r} from '@/component/basics/theme'

/** The smallest picture that a finger still hits. */
const smallest = 52

/** How many pictures stand side by side. A phone has no room for nine: there are as many as a finger can tell apart. */
export function columnsFor(wanted: number | undefined, margin: number, pageWidth: number) {
  const width = pageWidth - 20
  const most = Math.floor((width - 2 * r(12) + margin) / (smallest + margin))
  if (wanted) return Math.max(1, Math.min(wanted, most))
  const twoHundreds = Math.floor(width / 200)
  if (twoHundreds < 3) return 3
  return twoHundreds > 7 ? 7 : 5
}
