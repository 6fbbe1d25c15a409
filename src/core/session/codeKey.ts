/**
 * A one-time code is used up although its answer was lost. By this the server knows the phone that used it, and takes the
 * code from there once more.
 */
export const codeKey = () => `${Date.now()}_${Math.random().toString(36).slice(2)}`
