import {ImageBrowserScreen} from '@/component/basics/gestures'
import {openLayer} from '@/component/dialogs/overlay/layers'
import type {ImageUrlItem} from '@/core/doc/docSvc'

/** Shows pictures full screen, beginning with the one at `initialIndex`. Settles when the user goes back. */
export function browseImages(pictures: ImageUrlItem[], initialIndex = 0) {
  const medias = pictures.map(({org, uri}) => ({photo: org || uri}))
  return openLayer(close => <ImageBrowserScreen route={{params: {medias, initialIndex}}} onClose={close} />, {
    containerStyle: {top: 0, maxHeight: '100%'},
  })
}
