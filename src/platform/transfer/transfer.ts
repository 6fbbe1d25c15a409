import {patience} from './patience'

export type Transfer = {
  url: string
  headers: Record<string, string>
  /** On a phone also a file's address, see `localFileContent`. */
  body: XMLHttpRequestBodyInit
  /** Milliseconds in which nothing moves. */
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
    const waiting = patience(timeout, () => {
      end({failure: 'timeout'})
      request.abort()
    })
    function end(answer: Answer) {
      waiting.stop()
      resolve(answer)
    }
    request.upload.onprogress = ({loaded, total}) => {
      waiting.renew()
      onProgress?.(loaded, total)
    }
    request.onload = () => end({status: request.status, text: request.responseText})
    request.onerror = () => end({failure: 'network'})
    request.onabort = () => end({failure: 'cancelled'})
    onRequest?.(request)
    request.send(body)
  })
}
