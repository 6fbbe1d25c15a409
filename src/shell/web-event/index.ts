export {AppMarketModal} from './appMarketModal'
export {AppMarketSvc} from './appMarketSvc'
export {AppMarketEventType, messageEvent, type PageMessage, type PageMessageEvent} from './pageMessage'
export {hearPage, WebEventSvc} from './webEventSvc'
