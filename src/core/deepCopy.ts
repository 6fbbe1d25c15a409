import {isValidElement} from 'react'

/** Copies records and lists at every depth; all else (functions, dates, elements, objects of a class) stays the same. */
export function deepCopy<T>(value: T): T {
  if (Array.isArray(value)) return value.map(deepCopy) as T
  if (typeof value !== 'object' || value === null || Object.getPrototypeOf(value) !== Object.prototype) return value
  if (isValidElement(value)) return value
  return Object.fromEntries(Object.entries(value).map(([key, field]) => [key, deepCopy(field)])) as T
}
