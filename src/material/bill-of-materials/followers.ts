import {alertConfirm} from '@/component/dialogs/alert'
import {titleOf} from '@/core/names'
import type {MatEditModuleStore} from './matEditModuleStore'
import type {MaterialUsageEntry} from './usageEntry'

/** How much and what for; each colour has its own colour numbers. */
const usageOf = (entry?: MaterialUsageEntry) =>
  entry && JSON.stringify(entry.details.map(({num, dosageArea}) => [Number(num), String(dosageArea ?? '')]))

/**
 * Changes what a colour takes of a fabric, or whether it does. Where that is the first colour and others took the same, they may
 * follow: what was replaced there would be bought for them too.
 */
export async function changeFabric<T>(
  bill: MatEditModuleStore,
  color = '',
  materialId: string,
  change: () => T | Promise<T>,
): Promise<T> {
  const {firstChooseSpec1Id: first, productSpec1s: colors, fabricInfo} = bill
  const usageIn = (id: string) => usageOf(fabricInfo.get(id)?.get(materialId))
  const before = usageIn(color)
  const about = titleOf(fabricInfo.get(color)?.get(materialId)?.materialInfo)
  const others = colors.filter(({id}) => id !== first).map(other => ({...other, usage: usageIn(other.id)}))
  const done = await change()
  const now = usageIn(color)
  if (color !== first || !before || now === before) return done
  const followers = others.filter(({usage}) => (now ? usage === before : usage))
  if (!followers.length) return done
  const names = followers.map(({name}) => `【${name}】`).join('')
  const [question, confirmTitle] = !now
    ? [`${names}也用它，一起去掉吗？`, '一起去掉']
    : before === '[]'
      ? [`${names}还没有用量，也设成一样的吗？`, '一起设置']
      : [`${names}的用量原来相同，也改成新的用量吗？`, '一起改']
  const options = {cancleTitle: '不用', confirmTitle, about}
  if (await alertConfirm(question, undefined, undefined, options))
    bill.follow(
      materialId,
      followers.map(({id}) => id),
    )
  return done
}
