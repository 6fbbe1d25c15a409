const asked = new Set<string>()

/** Operations that change nothing: what the network has lost of them is asked for again. */
export function reads<const Names extends Record<string, string>>(operations: Names): Names {
  for (const apiKey of Object.values(operations)) asked.add(apiKey)
  return operations
}

export const onlyReads = (apiKey: string) => asked.has(apiKey)
