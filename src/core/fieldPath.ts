/** Reads `qzCaption.processId` level by level. A level that is missing gives nothing. */
export function valueAtPath(record: unknown, path: string): any {
  let value: any = record
  for (const name of path.split('.')) value = value?.[name]
  return value
}
