import {observable, runInAction, when} from 'mobx'
import type {ReactNode} from 'react'
import type {StyleProp, ViewStyle} from 'react-native'
import {onGlobalDataClear} from '@/core/inject'

export type Edge = 'top' | 'bottom' | 'left' | 'right' | 'center'
export type Rect = {x: number; y: number; width: number; height: number}

export type LayerOptions = {
  /** The side it slides in from; a centred one fades in. */
  edge?: Edge
  /** Whether a tap beside the content closes it. */
  maskClosable?: boolean
  /** Whether the back key, Escape and the browser's back close it. A question wants an answer: dialogs stay. */
  backClosable?: boolean
  /** Places a menu beside the thing that was pressed. */
  anchor?: Rect
  containerStyle?: StyleProp<ViewStyle>
  /** What lies below stays in reach of the keyboard: one types on under a list of suggestions. */
  keepsFocus?: boolean
  /** Two layers of one name never stand over each other: the newer one takes the place of the older. */
  unique?: string
  onModalDidShow?: () => void
  onModalDidHidden?: () => void
}

export type Layer = LayerOptions & {
  id: number
  edge: Edge
  content: ReactNode
  closing: boolean
  /** Out of the way while a screen that it has opened is in front. */
  isAside: boolean
  /** What stands in it is asked before its user closes it, by whatever way. What closes itself asks nothing. */
  guard: {mayClose?: () => Promise<boolean>}
  result?: unknown
  gone: (result?: unknown) => void
}

/** Everything that floats above the screens, lowest first. Plain code may add to it; OverlayHost draws it. */
export const layers = observable.array<Layer>([], {deep: false})

let lastId = 0

/** Settles when the layer has left the screen, so that the next one never meets the last one. */
export function openLayer<T = void>(render: (close: (result?: T) => void) => ReactNode, options: LayerOptions = {}) {
  if (options.unique) for (const layer of layers) if (layer.unique === options.unique) closeLayer(layer.id)
  return new Promise<T | undefined>(resolve => {
    const id = ++lastId
    const layer = observable.object<Layer>(
      {
        edge: 'bottom',
        maskClosable: true,
        backClosable: true,
        ...options,
        id,
        content: render(result => closeLayer(id, result)),
        closing: false,
        isAside: false,
        guard: {},
        gone: result => resolve(result as T | undefined),
      },
      undefined,
      {deep: false},
    )
    runInAction(() => layers.push(layer))
  })
}

/** Starts the way out; OverlayHost calls removeLayer when the motion has ended. */
export function closeLayer(id: number, result?: unknown) {
  const layer = layers.find(layer => layer.id === id)
  if (!layer || layer.closing) return
  runInAction(() => {
    layer.result = result
    layer.closing = true
  })
}

export function removeLayer(layer: Layer) {
  runInAction(() => layers.remove(layer))
  layer.gone(layer.result)
  layer.onModalDidHidden?.()
}

/** Closes all at once, unseen. */
export function dropLayers() {
  for (const layer of [...layers]) removeLayer(layer)
}

export const topLayer = () => layers.filter(layer => !layer.closing && !layer.isAside).at(-1)

/** For the user's own ways to close a layer: back, a tap beside it, its cross. */
export async function leaveLayer(layer: Layer | undefined, close: () => unknown) {
  const mayClose = layer?.guard.mayClose
  if (!mayClose || (await mayClose())) close()
}

/** Takes all layers out of the way of a screen that one of them opens. Answers how they come back, or close with it. */
export function stepAside() {
  const away = layers.filter(layer => !layer.closing && !layer.isAside)
  const set = (isAside: boolean) =>
    runInAction(() => {
      for (const layer of away) layer.isAside = isAside
    })
  set(true)
  return {
    comeBack: () => set(false),
    close() {
      for (const layer of away) closeLayer(layer.id)
    },
  }
}

/** The back key, Escape or the browser's back close what lies on top, and nothing else. A dialog wants an answer and stays. */
export function closeByBack() {
  const top = topLayer()
  if (top?.backClosable) leaveLayer(top, () => closeLayer(top.id))
}

// What floats belongs to the screens that go when the user signs out.
onGlobalDataClear(() => {
  for (const layer of [...layers]) closeLayer(layer.id)
})

export const ModalManager = {
  /** Puts an element above all screens; `hide`, or the answered function, takes it away again. */
  show(content: ReactNode, options: LayerOptions = {}): () => void {
    openLayer(() => content, {edge: 'center', ...options})
    const {id} = topLayer() as Layer
    return () => closeLayer(id)
  },
  /** Closes what was shown last; settles when it has left the screen. */
  async hide() {
    const layer = topLayer()
    if (!layer) return
    closeLayer(layer.id)
    await when(() => !layers.includes(layer))
  },
}
