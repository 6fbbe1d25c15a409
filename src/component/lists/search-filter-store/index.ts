export * from './commonRows'
export * from './searchFilterRow'
export * from './searchFilterStore'
