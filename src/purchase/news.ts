import type {MaterialSkuLine, PlanNeed} from '@/core/material/skuLine'
import {type MaterialLines, nameOfLine} from '@/material'

/** What somebody else has done since the form was opened, and what has changed by it. */
export const toldNews = (what: string, news: string[]) =>
  [
    what,
    ...news.slice(0, 5),
    ...(news.length > 5 ? [`等${news.length}条明细`] : []),
    '您填写的内容还在，请核对后再保存',
  ].join('\n')

/** What of an order's lines is open now in place of what was: a quantity that was typed hides it. */
export function openNews(before: MaterialSkuLine[], now: MaterialSkuLine[]): string[] {
  const open = new Map(now.map(({id, num}) => [id, num]))
  return before.flatMap(line => {
    const num = open.get(line.id) ?? '0'
    return num === line.num ? [] : [`${nameOfLine(line)}：待入 ${line.num} → ${num}`]
  })
}

const toBuy = (needs: PlanNeed[] = []) =>
  new Map(
    needs.map(({fabricSkuId, accessoriesSkuId, purchaseLackNum}) => [
      String(fabricSkuId ?? accessoriesSkuId),
      Number(purchaseLackNum ?? 0),
    ]),
  )

/** Proposes what a plan still lacks now, where nothing else was typed, and tells what is new. */
export function proposeAnew(lines: MaterialLines, before: PlanNeed[] | undefined, now: PlanNeed[]): string[] {
  const [was, is] = [toBuy(before), toBuy(now)]
  return lines.rows.flatMap(row => {
    const [old, num] = [was.get(String(row.skuId)), is.get(String(row.skuId)) ?? 0]
    if (old === undefined || old === num) return []
    if (Number(row.num) === old) lines.set(row, 'num', num ? String(num) : '')
    return [`${nameOfLine(row)}：待采 ${old} → ${num}`]
  })
}
