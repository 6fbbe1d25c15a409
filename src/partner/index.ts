export {canAddClient, canAddFactory, canAddSupplier, canAddWorker} from './adding'
export {type Processor, ProcessorType, pickProcessor} from './processor'
export {type Trader, TraderType} from './trader/traderStore'
