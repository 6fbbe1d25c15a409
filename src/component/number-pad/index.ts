export {NumberPadFrame, touchedInside} from './frame'
export * from './keys'
export {padHeight} from './numberPad'
export {closeNumberPad, nameCell, openNumberPad} from './typist'
