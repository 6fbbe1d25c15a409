/**
 * The names of all fields that are there to be filled, lines' as `details.num`. An empty one isn't sent: only by its name
 * does the server know that it was emptied, and isn't one that came with a later version.
 */
export function formFields(value: unknown): string {
  const names = new Set<string>()
  const add = (part: unknown, path: string) => {
    if (Array.isArray(part)) for (const line of part) add(line, path)
    else if (typeof part === 'object' && part)
      for (const [name, below] of Object.entries(part)) {
        names.add(path + name)
        add(below, `${path}${name}.`)
      }
  }
  add(value, '')
  return [...names].join()
}
