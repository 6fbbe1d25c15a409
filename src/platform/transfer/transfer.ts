export type Transfer = {
  url: string
  headers: Record<string, string>
  /** On a phone also a file's address, see `localFileContent`. */
  body: XMLHttpRequestBodyInit
  /** Milliseconds. */
  timeout: number
  onProgress?: (sent: number, total: number) => void
  /** Given the request before it starts; its `abort()` cancels it. */
  onRequest?: (request: {abort: () => void}) => void
}

export type Answer = {status: number; text: string} | {failure: 'network' | 'timeout' | 'cancelled'}

/** Sends a body by XMLHttpRequest, because fetch knows no progress. It is the same in a browser and on a phone. */
export function transfer({url, headers, body, timeout, onProgress, onRequest}: Transfer): Promise<Answer> {
  return new Promise(resolve => {
    const request = new XMLHttpRequest()
    request.open('POST', url)
    for (const [name, value] of Object.entries(headers)) request.setRequestHeader(name, value)
    request.timeout = timeout
    if (onProgress) request.upload.onprogress = ({loaded, total}) => onProgress(loaded, total)
    request.onload = () => resolve({status: request.status, text: request.responseText})
    request.onerror = () => resolve({failure: 'network'})
    request.ontimeout = () => resolve({failure: 'timeout'})
    request.onabort = () => resolve({failure: 'cancelled'})
    onRequest?.(request)
    request.send(body)
  })
}
