export {DBSvc} from './dbSvc'
export type {Dict} from './dict'
export {DictDao} from './dictDao'
