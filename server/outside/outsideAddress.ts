/**
 * Where clients and factories outside reach this server. A link leads there, from wherever in the house it was sent; while
 * nobody has set `ADDRESS`, to where its sender has reached the server.
 */
export function outsideAddress({address}: {address: string}): string {
  const set = process.env.ADDRESS?.trim()
  if (!set) return address
  return `${/^https?:/.test(set) ? '' : 'https://'}${set.replace(/\/+$/, '')}/`
}
