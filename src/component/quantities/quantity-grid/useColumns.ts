import {useState} from 'react'
import {type LayoutChangeEvent, useWindowDimensions} from 'react-native'
import {wFactor, withFixFontSize} from '@/component/basics/theme'
import {lengthOf} from '@/component/basics/txt/lines'
import {getHeaderTemplate} from '@/component/quantities/size-table-input'
import {nameMargin} from '@/component/quantities/size-table-input/grid'
import {useTextScale} from '@/platform/text-scale'
import type {ColorsAndSizes} from './quantities'

/** Four sizes stand side by side on a phone. Where more have to scroll, each has more room. */
const leastColumn = {fitting: 62 * Math.min(1, wFactor), scrolling: 72}

/** In signs: a name has as many in a line, if the sizes leave it that room. The rest follows in the next ones. */
const nameInLine = {least: 4, most: 7}
/** Of the whole width, where the sizes have to scroll anyway. */
const mostForName = 0.33

/** The columns of a style's sizes, which share the width of the view that takes `onLayout`. `longest`: of its figures. */
export function useColumns({spec1Names, spec2Ids, spec2Names}: ColorsAndSizes = {}, longest = 0) {
  const window = useWindowDimensions()
  const textScale = useTextScale()
  const [width, setWidth] = useState(window.width - 24)
  const count = spec2Ids?.split(',').length ?? 0
  const sign = withFixFontSize(13) * textScale
  const text = longest * sign * 0.6 + 8
  const longestName = Math.max(0, ...(spec1Names?.split(',') ?? []).map(lengthOf))
  const nameOf = (signs: number) => Math.min(signs, longestName) * sign + nameMargin + 2
  const room = width - count * Math.max(text, leastColumn.fitting)
  const least = nameOf(nameInLine.least)
  const name = Math.min(nameOf(nameInLine.most), room < least ? Math.max(least, mostForName * width) : room)
  const share = Math.min(width / (count + 1), (width - name) / count)
  const column = share >= Math.max(text, leastColumn.fitting) ? share : Math.max(text, leastColumn.scrolling)
  const [names, ...sizes] = getHeaderTemplate(spec2Ids, spec2Names, column)
  return {
    width,
    textScale,
    header: names ? [{...names, width: Math.max(name, column)}, ...sizes] : [],
    onLayout: ({nativeEvent}: LayoutChangeEvent) => setWidth(nativeEvent.layout.width),
  }
}
