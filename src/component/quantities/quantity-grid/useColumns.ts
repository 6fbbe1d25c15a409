import {useState} from 'react'
import {type LayoutChangeEvent, useWindowDimensions} from 'react-native'
import {getHeaderTemplate} from '@/component/quantities/size-table-input'
import type {ColorsAndSizes} from './quantities'

const leastColumnWidth = 72

/** The columns of a style's sizes, which share the width of the view that takes `onLayout`. */
export function useColumns({spec2Ids, spec2Names}: ColorsAndSizes = {}) {
  const window = useWindowDimensions()
  const [width, setWidth] = useState(window.width - 24)
  const count = (spec2Ids?.split(',').length ?? 0) + 1
  return {
    width,
    header: getHeaderTemplate(spec2Ids, spec2Names, Math.max(width / count, leastColumnWidth)),
    onLayout: ({nativeEvent}: LayoutChangeEvent) => setWidth(nativeEvent.layout.width),
  }
}
