import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {ProductApi} from '@/core/api'
import {container} from '@/core/inject'
import {type MaterialSkuLine, skuKey} from '@/core/material/skuLine'

/** Another supplier has other prices: the lines get them, if the user wants. */
export async function offerLastPrices(take: () => Promise<unknown>) {
  if (await alertConfirm('修改了供应商，是否刷新上次价？')) await busy(take)
}

type Garment = Pick<MaterialSkuLine, 'matId' | 'spec1Id' | 'spec2Id'>

/** What a supplier asked last for each of these garments; what it would cost to make them says nothing about him. */
export async function lastGarmentPrices(lines: readonly Garment[], providerId: unknown) {
  const productIds = [...new Set(lines.map(({matId}) => matId))].join(',')
  const {data} = await container.resolve(ProductApi).productLastPrice({productIds, providerId})
  const last = new Map(
    data.rows.flatMap(({productId, details}) =>
      details.map(({price, ...cell}) => [skuKey({matId: productId, ...cell}), String(price)] as const),
    ),
  )
  return (line: Garment) => last.get(skuKey(line)) ?? ''
}
