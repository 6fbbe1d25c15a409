/** A file on this device, with the name and type it is sent under. */
export type LocalFile = {uri: string; name: string; type?: string}

/** What a request is given to send the file. On a phone that is its address: the system reads it while sending. */
export async function localFileContent({uri, name, type}: LocalFile): Promise<Blob> {
  const address = uri.startsWith('/') ? `file://${uri}` : uri
  return {uri: address, name, type: type ?? 'application/octet-stream'} as unknown as Blob
}
