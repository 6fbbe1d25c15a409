import {type RefObject, useCallback, useEffect, useRef, useState} from 'react'
import type {ViewInstance} from 'react-native'
import {isRefused} from '@/component/quantities/data-table-view/askQuantity'
import {closeNumberPad, nameCell, openNumberPad, type PadKey, shownText, typed} from '@/component/quantities/number-pad'
import {type GridLine, type Place, stepFrom} from './grid'

/** The cell that the keys write into. Until the first digit, which replaces what stood there, it has no draft. */
export type Chosen = Place & {draft?: string}

type Grid = {
  lines: GridLine[]
  sizes: readonly {key: string; title: string}[]
  decimals: boolean
  write: (place: Place, text: string) => void
  /** One quantity for all cells of the row. */
  fillRow?: (row: number, text: string) => void
}

export function useTyping(view: RefObject<ViewInstance | null>, grid: Grid) {
  const [chosen, setChosen] = useState<Chosen>()
  const latest = useRef({...grid, chosen})
  latest.current = {...grid, chosen}

  const press = useCallback((key: PadKey): boolean => {
    const {lines, chosen, decimals, write, fillRow} = latest.current
    const kept = chosen && lines[chosen.row]?.quantities[chosen.column]
    if (!chosen || kept === undefined) return false
    const text = shownText(chosen.draft, kept)
    const next = stepFrom(chosen, key, lines)
    if (next) setChosen(next)
    else if (key === 'fillRow') {
      if (text) fillRow?.(chosen.row, text)
    } else if (isRefused(key)) return true
    else if (/^(\d+|\.|back|clear)$/.test(key) && (decimals || key !== '.')) {
      const isFirstDigit = chosen.draft === undefined && /^[\d.]/.test(key)
      const draft = typed(isFirstDigit ? '' : text, key)
      setChosen({...chosen, draft})
      write(chosen, draft)
    } else return false
    return true
  }, [])

  const {decimals, lines, sizes} = grid
  const canFillRow = !!grid.fillRow
  const line = chosen && lines[chosen.row]
  const kept = line?.quantities[chosen?.column ?? -1]
  const isOpen = kept !== undefined
  const name = line && `${line.name} ${sizes[chosen.column]?.title}`
  useEffect(() => {
    if (!isOpen) return
    openNumberPad({view, decimals, canFillRow, press, onClose: () => setChosen(undefined)})
  }, [isOpen, decimals, canFillRow, press, view])
  useEffect(() => {
    if (name) nameCell(name)
  }, [name])
  // Also when the chosen line is no longer there.
  useEffect(() => (isOpen ? () => closeNumberPad(view) : undefined), [isOpen, view])

  const choose = useCallback((place?: Place) => {
    setChosen(old => (old?.row === place?.row && old?.column === place?.column ? old : place))
  }, [])
  return {chosen: chosen && isOpen ? {...chosen, text: shownText(chosen.draft, kept)} : undefined, choose}
}
