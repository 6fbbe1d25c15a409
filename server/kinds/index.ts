/** Every record and bill, by area. The name under which a description is handed out is its table's. */
export * from './basedata'
export * from './finance'
export * from './inventory'
export * from './material'
export * from './partner'
export * from './process'
export * from './produce'
export * from './purchase'
