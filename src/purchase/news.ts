import {type LineContext, lineOfRow, type MaterialSkuLine, type PlanNeed} from '@/core/material/skuLine'
import {titleOf} from '@/core/names'
import {type LineRow, type MaterialLines, nameOfLine, nameOfSku} from '@/material'

/** What of an order's lines is open now, and at which price, in place of what was: what was typed hides it. */
export function openNews(before: MaterialSkuLine[], now: MaterialSkuLine[]): string[] {
  const known = new Map(before.map(line => [line.id, line]))
  const open = new Map(now.map(line => [line.id, line]))
  return [...new Map([...known, ...open])].flatMap(([id, line]) => {
    const [old, {num = '0', price = line.price} = {}] = [known.get(id), open.get(id)]
    const {num: was = '0', price: cost = price} = old ?? {}
    const name = nameOfLine(line)
    return [
      ...(num === was ? [] : [`${name}：待入 ${was} → ${num}`]),
      ...(price === cost ? [] : [`${name}：单价 ${cost} → ${price}`]),
    ]
  })
}

/** What has arrived in full is proposed no longer, also where its batch or price was typed already. */
export function withoutArrived(lines: MaterialSkuLine[], before: MaterialSkuLine[], now: MaterialSkuLine[]) {
  const proposed = new Map(before.map(({relBillDetId, num}) => [relBillDetId, num]))
  for (const {relBillDetId} of now) proposed.delete(relBillDetId)
  return lines.map(line => (line.num && line.num === proposed.get(line.relBillDetId) ? {...line, num: ''} : line))
}

const toBuy = (needs: PlanNeed[] = []) =>
  new Map(
    needs.map(({fabricSkuId, accessoriesSkuId, purchaseLackNum}) => [
      String(fabricSkuId ?? accessoriesSkuId),
      Number(purchaseLackNum ?? 0),
    ]),
  )

/** Proposes what a plan still lacks now, where nothing else was typed, and tells what is new. */
export const proposeAnew = (lines: MaterialLines, before: PlanNeed[] | undefined, now: PlanNeed[]): string[] =>
  lines.proposeAnew('待采', toBuy(before), toBuy(now))

/** What of a plan's need is proposed to be bought: nothing where it has enough, but more can be typed. */
export const lineToBuy = (need: PlanNeed, context: LineContext): MaterialSkuLine => {
  const {purchaseLackNum: lack} = need
  return {...lineOfRow(need, context, {num: lack && Number(lack) > 0 ? lack : ''}), id: undefined}
}

/** What a plan lacks is either bought or taken out of the bill: nothing is forgotten in silence. */
export function refuseForgotten(rows: LineRow[]) {
  const names = rows.slice(0, 5).map(row => `【${titleOf(row, ',')} ${nameOfSku(row)}】`)
  if (names.length) throw new Error(`请输入${names.join('\n')}的数量，如不需要采购可删除对应明细`)
}
