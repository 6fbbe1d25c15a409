export {fabric} from './fabric'
export {style} from './style'
