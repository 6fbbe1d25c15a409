export {accessories} from './accessories'
export {fabric} from './fabric'
export {style} from './style'
