/** Where a value stands in a record: `money`, `qzCaption.providerId`. Of a record that nobody has described, anywhere. */
export type PathIn<R> = string extends keyof R
  ? string
  : {
      [K in keyof R & string]: NonNullable<R[K]> extends infer V
        ? V extends readonly unknown[]
          ? K
          : V extends object
            ? `${K}.${keyof V & string}`
            : K
        : never
    }[keyof R & string]

/** Reads `qzCaption.processId` level by level. A level that is missing gives nothing. */
export function valueAtPath(record: unknown, path: string): any {
  let value: any = record
  for (const name of path.split('.')) value = value?.[name]
  return value
}
