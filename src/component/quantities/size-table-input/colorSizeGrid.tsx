/*
 * Joins an owner's quantities to the drawn grid and the number pad. The layout, kept stable by its
 * structure, goes with the texts, the totals and one lasting `Typing` into a content object, which
 * is rebuilt only when one of these, or whether the grid can be filled, changes. The owner's
 * newest callbacks reach `Typing` and the headings through the ref `latest` instead.
 */
import {compareStructural} from 'mobx'
import {useEffect, useId, useMemo, useRef, useState} from 'react'
import type {ViewInstance} from 'react-native'
import {askQuantity} from '@/component/quantities/data-table-view/askQuantity'
import {closeNumberPad} from '@/component/quantities/number-pad'
import {cellAt, type GridLayout} from './grid'
import {GridFrame} from './gridFrame'
import {totalsOf} from './totals'
import {type Grid, Typing} from './typing'
import {useSight} from './useSight'

/** Quantities by colour and size, typed cell by cell. They live with the owner, who hears of every key. */
export function ColorSizeGrid({layout: given, ...owner}: Omit<Grid, 'follow'>) {
  const id = useId()
  const view = useRef<ViewInstance>(null)
  const layout = useSame(given)
  const {sight, hasMore} = useSight(layout.sizes)
  const latest = useRef<Grid>(undefined as never)
  // Renewed in each render: `typing` and the memoized headings outlive it and would otherwise call
  // outdated callbacks.
  latest.current = {...owner, layout, follow: place => sight.show(place, layout)}
  const [typing] = useState(() => new Typing(view, latest))

  const {texts} = owner
  // Only a boolean enters the dependencies below, so a new `fill` function does not rebuild the
  // content.
  const canFill = !!owner.fill
  const content = useMemo(() => {
    const ask = (isColor: boolean) => (of: string) => {
      const name = isColor ? layout.lines.find(({color}) => color === of)?.name : sizeOf(layout, of)
      const about = `${name}（整${isColor ? '行' : '列'}）`
      askQuantity(text => latest.current.fill?.(of, text, isColor), {about, problemOf: typing.problemOf})
    }
    const headings = canFill ? {color: ask(true), size: ask(false)} : undefined
    return {id, layout, texts, typing, headings, totals: totalsOf(layout, texts)}
  }, [id, layout, texts, typing, canFill])

  // A new layout may lack the chosen cell or no longer let it be filled.
  useEffect(() => {
    const place = typing.place.get()
    if (place && !cellAt(layout.lines, place)) closeNumberPad(view)
  }, [layout, typing])
  // Other quantities, of another quality or style, are chosen anew.
  useEffect(() => () => closeNumberPad(view), [texts])

  return layout.corner ? (
    <GridFrame content={content} frame={view} corner={layout.corner} sight={sight} hasMore={hasMore} />
  ) : null
}

const sizeOf = ({sizes}: GridLayout, of: string) => sizes.find(({key}) => key === of)?.title

/** Owners build it anew with every key. */
function useSame(layout: GridLayout) {
  const kept = useRef(layout)
  // An equal layout keeps its old identity, on which the memo and effect above depend.
  if (!compareStructural(kept.current, layout)) kept.current = layout
  return kept.current
}
