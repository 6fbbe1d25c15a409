export * from './skuGridView'
export * from './skuQuantityGridView'
export * from './skuQuantityStore'
