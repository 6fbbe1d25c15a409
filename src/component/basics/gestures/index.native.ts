export * from './parts'

/** A phone has them from the start. */
export const fetchGestures = async () => {}
