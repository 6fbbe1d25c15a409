/** A number, a name without a dot or one that ends in ".local". */
const inTheHouse = /^(\[[^\]]+\]|[\d.]+|[^./:]+|[^/:]+\.local)(:\d+)?\//i

/**
 * A server's base address, however somebody has typed it: it ends in "/" and says how to speak to the server. One in the
 * house has no certificate.
 */
export function baseAddress(typed: string) {
  const address = typed.trim().replace(/\/*$/, '/')
  if (/^https?:\/\//i.test(address)) return address
  return `${inTheHouse.test(address) ? 'http' : 'https'}://${address}`
}

/** With how to speak to it and its port; nothing for an address that names none. */
export const hostOf = (address: string) => /^https?:\/\/[^\\/?#]+/i.exec(address)?.[0].toLowerCase()
