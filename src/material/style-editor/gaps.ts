import {grouped} from '@/core/grouped'
import {figure} from '@/core/material/arithmetic'
import type {SpecItem} from '@/core/material/specs'
import type {AccessoriesUsageLine} from '@/core/material/usageLines'

/** Specs of which the same is said are named together. */
const sayEach = (said: {name: string; lacks: string}[]) =>
  [...grouped(said, ({lacks}) => lacks)].map(
    ([lacks, specs]) => `【${specs.map(({name}) => name).join('、')}】没有${lacks}`,
  )

export const without = (specs: SpecItem[], material: string) =>
  sayEach(specs.map(({name}) => ({name, lacks: `${material}信息`})))

/**
 * Accessories that a colour takes in all sizes that were there `before`, and not in one that was added. What is made for some
 * sizes only, as their labels, is no gap.
 */
export function sizeGaps(lists: AccessoriesUsageLine[][], before: readonly string[], sizes: SpecItem[]): string[] {
  const added = sizes.filter(({id}) => !before.includes(id))
  if (!added.length || !before.length) return []
  const taken = lists.flatMap(lines => [
    ...grouped(
      lines.filter(line => figure(line.dosage)),
      line => String(line.accessoriesId),
    ).values(),
  ])
  const usual = taken
    .map(lines => ({name: lines[0]?.name ?? '', sizes: new Set(lines.map(line => String(line.productSpec2Id)))}))
    .filter(({sizes}) => before.every(id => sizes.has(id)))
  const said = added.flatMap(({id, name}) => {
    const names = new Set(usual.filter(({sizes}) => !sizes.has(id)).map(accessory => accessory.name))
    return names.size ? {name, lacks: `“${[...names].join('、')}”的用量`} : []
  })
  return sayEach(said)
}

/** In sizes that are all new: what an accessory took in each of those `before` alike, else only which it is. */
export function inNewSizes(
  lines: AccessoriesUsageLine[],
  before: readonly string[],
  sizes: SpecItem[],
): AccessoriesUsageLine[] {
  const key = ({accessoriesId, spec1Id, spec2Id}: AccessoriesUsageLine) => [accessoriesId, spec1Id, spec2Id].join()
  return [...grouped(lines, key).values()].flatMap(taken => {
    const usageIn = (id: string) => figure(taken.find(line => String(line.productSpec2Id) === id)?.dosage)
    const [usage, ...others] = new Set(before.map(usageIn))
    return sizes.map(({id, name}) => ({
      ...(taken[0] as AccessoriesUsageLine),
      ...{productSpec2Id: id, productSpec2Name: name, dosage: others.length || !usage ? '' : String(usage)},
    }))
  })
}
