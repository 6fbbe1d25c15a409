export {type Processor, ProcessorType, pickProcessor} from './processor'
export {canAddFactory} from './provider/newFactory'
export {type Trader, TraderType} from './trader/traderStore'
export {canAddWorker} from './worker/newWorker'
