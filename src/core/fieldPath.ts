/** Where a value stands in a record: `money`, `qzCaption.providerId`. Of a record that nobody has described, anywhere. */
export type PathIn<R, Depth extends 1[] = []> = string extends keyof R
  ? string
  : {[K in keyof R & string]: PathAt<K, NonNullable<R[K]>, Depth>}[keyof R & string]
type PathAt<K extends string, V, Depth extends 1[]> = 0 extends 1 & V
  ? K | `${K}.${string}`
  : V extends readonly unknown[]
    ? K
    : V extends object
      ? Depth['length'] extends 2
        ? never
        : `${K}.${PathIn<V, [...Depth, 1]>}`
      : K

/** Reads `qzCaption.processId` level by level. A level that is missing gives nothing. */
export function valueAtPath(record: unknown, path: string): any {
  let value: any = record
  for (const name of path.split('.')) value = value?.[name]
  return value
}
