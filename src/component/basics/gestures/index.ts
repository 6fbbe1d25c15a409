import type {ComponentType} from 'react'
import {SheetHeader} from '@/component/dialogs/sheet-header'
import {StillCells} from '@/component/pictures/image-grid-uploader/stillCells'
import {later} from '@/component/screens/later'

type Parts = typeof import('./parts')

let parts: Parts | undefined

/**
 * What is dragged and pinched needs libraries as long as all of the app's own code. A browser fetches them when the first
 * of these parts is shown, or once home stands.
 */
export async function fetchGestures() {
  parts ??= await import('./parts')
  return parts
}

type Place = {Header?: ComponentType; Meanwhile?: ComponentType<never>}

const part = <Name extends keyof Parts>(name: Name, place: Place = {}) =>
  later(async () => (await fetchGestures())[name] as never, {
    atOnce: () => parts?.[name] as never,
    ...(place as object),
  }) as Parts[Name]

export const SortableTiles = part('SortableTiles')
export const ImageBrowserScreen = part('ImageBrowserScreen', {Header: SheetHeader})
export const SortableCells = part('SortableCells', {Meanwhile: StillCells})
