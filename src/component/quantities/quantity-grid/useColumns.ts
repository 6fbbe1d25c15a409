import {useState} from 'react'
import {type LayoutChangeEvent, useWindowDimensions} from 'react-native'
import {withFixFontSize} from '@/component/basics/theme'
import {lengthOf} from '@/component/quantities/data-table-view/cells'
import {getHeaderTemplate} from '@/component/quantities/size-table-input'
import type {ColorsAndSizes} from './quantities'

/** Four sizes stand side by side on a phone. Where more have to scroll, each has more room. */
const least = {fitting: 62, scrolling: 72}

/** A colour's name of up to seven signs is never cut: "藏青拼接米白" and "藏青拼接本白" are two. */
const widestName = 7

/** The columns of a style's sizes, which share the width of the view that takes `onLayout`. `longest`: of its texts. */
export function useColumns({spec1Names, spec2Ids, spec2Names}: ColorsAndSizes = {}, longest = 0) {
  const window = useWindowDimensions()
  const [width, setWidth] = useState(window.width - 24)
  const count = spec2Ids?.split(',').length ?? 0
  const text = longest * withFixFontSize(13) * 0.6 + 8
  const longestName = Math.max(0, ...(spec1Names?.split(',') ?? []).map(lengthOf))
  const name = Math.min(widestName, longestName) * withFixFontSize(13) + 10
  const share = Math.min(width / (count + 1), (width - name) / count)
  const column = share >= Math.max(text, least.fitting) ? share : Math.max(text, least.scrolling)
  const [names, ...sizes] = getHeaderTemplate(spec2Ids, spec2Names, column)
  return {
    width,
    header: names ? [{...names, width: Math.max(name, column)}, ...sizes] : [],
    onLayout: ({nativeEvent}: LayoutChangeEvent) => setWidth(nativeEvent.layout.width),
  }
}
