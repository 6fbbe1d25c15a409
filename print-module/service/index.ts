export {PrintSvc} from './printSvc'
export * from './types'
