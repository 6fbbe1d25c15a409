export * from './formItem'
export * from './formStore'
export * from './goodsFormStore'
export * from './rows'
