import type {ReactNode} from 'react'

type OpenLayer = (
  content: (close: () => void) => ReactNode,
  options: {edge: 'center'; maskClosable: boolean; backClosable: boolean},
) => unknown

/**
 * Draws a page of the server as a JPEG, and answers its address; nothing where this device draws none. A phone draws
 * only what it shows, in a layer of the app's.
 */
export type PictureOfHtml = (
  html: string,
  size: {width: number; height: number},
  openLayer: OpenLayer,
  /** Hears why the page could not be loaded. */
  onError: (message: string) => void,
) => Promise<string | undefined>
