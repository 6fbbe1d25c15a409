/*
 * Finds the cell size of a printer's built-in font and turns it into the Face that text is drawn
 * with. Label fonts go by name in any case, portable ones by font and size together, and an
 * unknown one throws.
 */
import type {Face} from './figures'
import {lookUp} from './input'

/** Width of a Latin sign, height, and how often it is stretched. A Chinese sign is as wide as it is high. */
type Font = [width: number, height: number, across?: number, down?: number]

const labelFonts: Record<string, Font> = {
  '1': [8, 12],
  '2': [12, 20],
  '3': [16, 24],
  '4': [24, 32],
  '5': [32, 48],
  '6': [14, 19],
  '7': [21, 27],
  '8': [14, 25],
  'TSS16.BF2': [8, 16],
  'TSS20.BF2': [10, 20],
  'TSS24.BF2': [12, 24],
  'TSS32.BF2': [16, 32],
}

/** By font and size. */
const portableFonts: Record<string, Font> = {
  '0 0': [8, 9],
  '0 1': [8, 9, 2],
  '0 2': [8, 9, 1, 2],
  '0 3': [8, 9, 2, 2],
  '0 4': [8, 9, 4, 2],
  '0 5': [8, 9, 2, 4],
  '0 6': [8, 9, 4, 4],
  '4 0': [24, 47],
  '5 0': [12, 24],
  '5 1': [12, 24, 1, 2],
  '5 2': [23, 46],
  '7 0': [12, 24],
  '7 1': [12, 24, 1, 2],
  '24 0': [12, 24],
  '55 0': [8, 16],
}

/**
 * A font's own stretch is multiplied by the one asked for: 0 4 is 4 across and 2 down, and doubled
 * both ways it becomes 8 and 4.
 */
function faceOf([width, height, across = 1, down = 1]: Font, wider: number, higher: number): Face {
  return {width, wide: height, height, across: across * wider, down: down * higher}
}

export function labelFace(name: string, wider: number, higher: number): Face {
  const font = lookUp(labelFonts, name.toUpperCase())
  if (!font) throw new Error(`没有字体 ${name}`)
  return faceOf(font, wider, higher)
}

export function portableFace(font: string, size: string, [wider = 1, higher = 1]: number[] = []): Face {
  // The key contains a space, so it can't hit a name that every object has.
  const found = portableFonts[`${font} ${size}`]
  if (!found) throw new Error(`没有字体 ${font} ${size}`)
  return faceOf(found, wider, higher)
}
