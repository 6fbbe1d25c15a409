import validUtil from '@/core/validUtil'

/** A colour, a size, a measure. */
export type SpecItem = {id: string; name: string}

/** Ids and names that travel as two comma lists; none at all if they don't pair. */
export function specToSpecItems(ids?: string | null, names?: string | null): SpecItem[] {
  if (!ids || !names) return []
  const [each, called] = [ids.split(','), names.split(',')]
  return each.length === called.length ? each.map((id, i) => ({id, name: called[i] ?? ''})) : []
}

/** The same for what must not get lost: names that don't pair are left out, not the ids. */
export function specsOf(ids?: string | null, names?: string | null): SpecItem[] {
  const paired = specToSpecItems(ids, names)
  return paired.length || !ids ? paired : ids.split(',').map(id => ({id, name: ''}))
}

/** Knitted from yarn. A factory of both kinds ("3") says it for each style. */
export const isYarnMade = (productionItem: unknown, productionType: unknown): boolean =>
  String(String(productionItem) === '3' ? productionType : productionItem) === '2'

/** The swatch colour in an entry's `props`, which may hold anything. */
export function hexColorIn(props: unknown): string | undefined {
  try {
    const {hexColor} = (typeof props === 'string' ? JSON.parse(props || '{}') : props) ?? {}
    return validUtil.isHexColor(hexColor) ? hexColor : undefined
  } catch {
    return
  }
}
