export {OverlayHost} from './host'
