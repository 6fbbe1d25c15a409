export * from './qualities'
export * from './qualityGrid'
export * from './quantities'
export * from './quantityGrid'
