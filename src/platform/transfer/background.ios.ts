import {File, UploadType} from 'expo-file-system'
import type {uploadInBackground as anyPhone} from './background'
import {patience} from './patience'

/** The system itself sends the file, and finishes while the app sleeps. */
export const uploadInBackground: typeof anyPhone = async ({
  url,
  file,
  form,
  headers,
  timeout,
  onProgress,
  onRequest,
}) => {
  const stop = new AbortController()
  let failure: 'network' | 'timeout' | 'cancelled' = 'network'
  function end(why: typeof failure) {
    failure = why
    stop.abort()
  }
  onRequest?.({abort: () => end('cancelled')})
  const waiting = patience(timeout, () => end('timeout'))
  try {
    const {status, body} = await new File(file.uri.startsWith('/') ? `file://${file.uri}` : file.uri).upload(url, {
      sessionType: 'background',
      signal: stop.signal,
      headers,
      onProgress({bytesSent, totalBytes}) {
        waiting.renew()
        onProgress?.(bytesSent, totalBytes)
      },
      ...(form && {
        uploadType: UploadType.MULTIPART,
        fieldName: file.name,
        mimeType: 'application/octet-stream',
        parameters: form,
      }),
    })
    return {status, text: body}
  } catch {
    return {failure}
  } finally {
    waiting.stop()
  }
}
