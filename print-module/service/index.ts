export * from './printDeviceSvc'
export {PrintSvc} from './printSvc'
export * from './types'
