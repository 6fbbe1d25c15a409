import type {ReactNode} from 'react'
import {type LayerOptions, ModalManager} from '@/component/dialogs/overlay/layers'

type Options = Omit<LayerOptions, 'edge'> & {slideModalType: 'top' | 'bottom' | 'left' | 'right'}

/** Sheets that slide in from an edge: filters, pickers, forms. Code of our own opens them with `openLayer`, which answers. */
export const SlideModal = {
  show: (content: ReactNode, {slideModalType, ...options}: Options) =>
    ModalManager.show(content, {...options, edge: slideModalType}),
  hide: () => ModalManager.hide(),
}
