export {OverlayHost} from './host'
export {type Edge, type LayerOptions, ModalManager, openLayer, type Rect} from './layers'
