import {isYarnMade} from '@/core/material/specs'
import {joinNames} from '@/core/names'
import {cloth, yarn} from '../fixed/goods'
import type {Books} from '../store/books'
import {addPictures, namesOf, type picture} from '../store/captions'
import {anyOf, sql} from '../store/db'
import {idsIn} from '../store/fields'
import {productionOf} from './usage'

export type Cell = {spec1Id: number; spec2Id: number}
/**
 * With `cells`, a style in only those colours and sizes that somebody makes of it; with `also`, in those beside its own:
 * it may no longer come in what was once made.
 */
type Wanted = {styleId: number; cells?: Cell[]; also?: Cell[]}

export type StyleInfo = {
  matProductId: number
  matProductCode: string
  matProductName: string
  matProductImgIds: string
  productionType: number
  spec1Ids: string
  spec1Names: string
  spec2Ids: string
  spec2Names: string
  qzDocCaptions?: {matProductImgIds?: ReturnType<typeof picture>[]}
}

/** In the style's own order; what it no longer comes in stands last. */
function inOrder(own: number[], made: number[]): number[] {
  const wanted = new Set(made)
  return [...new Set([...own.filter(id => wanted.has(id)), ...made])]
}

/**
 * Styles beside quantities of their colours and sizes: without this the app draws no grid. Answered as
 * `simpleProductInfo`, in some places as `simpleProduceInfo` or `matProductInfo`.
 */
export function styleInfos(books: Books, wanted: Wanted[]): StyleInfo[] {
  const production = productionOf(books)
  const styles = books.referred('style', wanted, 'styleId')
  const found = wanted.map(({styleId, cells, also = []}) => {
    const style = styles.get(styleId)
    const specsOf = (field: 'spec1Id' | 'spec2Id') => {
      const own = idsIn(style?.[`${field}s`])
      return cells
        ? inOrder(
            own,
            cells.map(cell => cell[field]),
          )
        : [...new Set([...own, ...also.map(cell => cell[field])])]
    }
    return {styleId, style, colors: specsOf('spec1Id'), sizes: specsOf('spec2Id')}
  })
  const names = namesOf(
    books.db,
    'dict',
    found.flatMap(({colors, sizes}) => [...colors, ...sizes]),
  )
  const named = (ids: number[]) => joinNames(ids.map(id => names.get(id)))
  return found.map(({styleId, style, colors, sizes}) => {
    const info: StyleInfo = {
      matProductId: styleId,
      matProductCode: style?.code ?? '',
      matProductName: style?.name ?? '',
      matProductImgIds: style?.imgIds ?? '',
      // A factory of one kind doesn't say it of each style.
      productionType: isYarnMade(production, style?.productionType) ? yarn : cloth,
      spec1Ids: colors.join(),
      spec1Names: named(colors),
      spec2Ids: sizes.join(),
      spec2Names: named(sizes),
    }
    if (style?.imgIds) addPictures(info, 'matProductImgIds', books.who)
    return info
  })
}

export const styleInfo = (books: Books, styleId: number, also?: Cell[]) =>
  styleInfos(books, [{styleId, also}])[0] as StyleInfo

/** By plan: its style, in what was ordered or sent out of it. */
export function planStyles(books: Books, planIds: Iterable<number>) {
  const plans = books.db.all(sql`select id, productId from producePlan
    where id ${anyOf(planIds)} and +factoryId = ${books.who.factoryId}`)
  const cells = books.db.all(sql`select distinct forBill planId, spec1 spec1Id, spec2 spec2Id from progress
    where forBill ${anyOf(plans.map(plan => plan.id))} and step in ('ordered', 'sent') and num > 0`)
  const byPlan = Map.groupBy(cells as (Cell & {planId: number})[], cell => cell.planId)
  const infos = styleInfos(
    books,
    plans.map(({id, productId}) => ({styleId: productId, cells: byPlan.get(id) ?? []})),
  )
  return new Map(plans.map(({id}, i) => [id, infos[i] as StyleInfo]))
}
export const planStyle = (books: Books, planId: number) => planStyles(books, [planId]).get(planId) as StyleInfo
