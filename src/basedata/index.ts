export {openColorNumber} from './color-card/colorCardEditScreen'
export {type ColorNumber, hexColorOf} from './color-card/entries'
