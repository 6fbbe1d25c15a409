import {useState} from 'react'
import {type LayoutChangeEvent, useWindowDimensions} from 'react-native'
import {withFixFontSize} from '@/component/basics/theme'
import {getHeaderTemplate} from '@/component/quantities/size-table-input'
import type {ColorsAndSizes} from './quantities'

/** Four sizes stand side by side on a phone. Where more have to scroll, each has more room. */
const least = {fitting: 62, scrolling: 72}

/** The columns of a style's sizes, which share the width of the view that takes `onLayout`. `longest`: of its texts. */
export function useColumns({spec2Ids, spec2Names}: ColorsAndSizes = {}, longest = 0) {
  const window = useWindowDimensions()
  const [width, setWidth] = useState(window.width - 24)
  const count = (spec2Ids?.split(',').length ?? 0) + 1
  const text = longest * withFixFontSize(13) * 0.6 + 8
  const share = width / count
  const column = share >= Math.max(text, least.fitting) ? share : Math.max(text, least.scrolling)
  return {
    width,
    header: getHeaderTemplate(spec2Ids, spec2Names, column),
    onLayout: ({nativeEvent}: LayoutChangeEvent) => setWidth(nativeEvent.layout.width),
  }
}
