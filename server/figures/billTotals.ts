import {sum} from '@/core/sum'

/** For a list's card: "100米 20千克". Metres and kilograms add up to nothing, and 3.5 packs are more than 180 buttons. */
export function totalText(lines: {unit: string; num: number}[] = []): string {
  const totals = [...Map.groupBy(lines, ({unit}) => unit)].map(([unit, own]) => [sum(own.map(({num}) => num)), unit])
  return totals.flatMap(([num, unit]) => (num ? `${num}${unit}` : [])).join(' ') || '0'
}
