import {isCancel, NetErrorType, QXError} from '@/core/request/errors'
import {type ResizeLimits, resizeImage} from '@/platform/image-resizer'
import {type LocalFile, localFileContent, transfer} from '@/platform/transfer'

type UploadOptions = {
  /** Milliseconds for each attempt. */
  timeout?: number
  /** Further attempts after one that failed; without it, each address of a list is tried once. */
  repeatTimes?: number
  /** "multipart/form-data" as `Content-Type` sends a form, anything else the bare file. */
  httpHeader?: Record<string, string>
  dataType?: 'text' | 'json'
  /** Further fields of the form. */
  extraFormData?: Record<string, string>
  /** Bytes; called at most every 250 ms. */
  uploadProgress?: (sent: number, total: number) => void
  /** Given each attempt's request before it starts; `abort()` cancels the whole upload. */
  cancelHandle?: (request: XMLHttpRequest) => void
}

const smallEnough = 2 * 1024 * 1024
const mostPasses = 3

/**
 * Sends a file and answers the reply. A path is enough on a phone. In a browser the address of a picked file
 * ("blob:…") says nothing of its name, so there the name comes along: `{uri, name, type}`.
 */
export async function uploadFile<T = any>(
  url: string | readonly string[],
  file: string | LocalFile,
  options: UploadOptions = {},
): Promise<T> {
  if (!url?.length) throw new Error('请设置url地址')
  const local = localFile(file)
  if (!local.uri) throw new Error('请设置文件路径')
  const addresses = typeof url === 'string' ? [url] : [...url]
  const repeatTimes = options.repeatTimes || addresses.length - 1
  const content = await contentFor(local, options)
  for (let attempt = 0; ; attempt++) {
    const text = await send(addresses[attempt % addresses.length] ?? '', local, content, options).catch(error => {
      if (attempt >= repeatTimes || isCancel(error)) throw error
    })
    if (text !== undefined) return options.dataType === 'text' ? (text as T) : JSON.parse(text)
  }
}

/** Sends a picture, trying twice; with `compress` it is made smaller first. */
export async function uploadImage<T = any>(
  url: string | readonly string[],
  picture: string | LocalFile,
  options: UploadOptions = {},
  compress = false,
  limits: Partial<ResizeLimits> = {},
): Promise<T> {
  let current = picture
  for (let pass = 0; compress && pass < mostPasses; pass++) {
    const smaller = await resizeImage(localFile(current), {maxWidth: 1080, maxHeight: 1920, quality: 0.8, ...limits})
    current = smaller.file
    if (smaller.size <= smallEnough) break
  }
  return uploadFile(url, current, {repeatTimes: 1, httpHeader: {'Content-Type': 'multipart/form-data'}, ...options})
}

function localFile(file: string | LocalFile): LocalFile {
  const {uri, name, type} = typeof file === 'string' ? {uri: file, name: undefined, type: undefined} : file
  const path = uri?.replace(/^file:\/\//, '') ?? ''
  return {uri: path, name: name || path.slice(path.lastIndexOf('/') + 1), type}
}

type Content = {body: XMLHttpRequestBodyInit; headers: Record<string, string>}

async function contentFor(file: LocalFile, {httpHeader = {}, extraFormData = {}}: UploadOptions): Promise<Content> {
  const {'Content-Type': contentType = 'application/octet-stream', ...headers} = httpHeader
  if (contentType !== 'multipart/form-data')
    return {body: await localFileContent(file), headers: {...headers, 'Content-Type': contentType}}
  const form = new FormData()
  form.append(file.name, await localFileContent({...file, type: 'application/octet-stream'}))
  for (const [field, value] of Object.entries(extraFormData)) form.append(field, value)
  // The system writes this header itself: only it knows what parts the form from each other.
  return {body: form, headers}
}

async function send(url: string, file: LocalFile, {body, headers}: Content, options: UploadOptions): Promise<string> {
  const {timeout = 60_000, uploadProgress, cancelHandle: onRequest} = options
  const onProgress = uploadProgress && atMostEvery(250, uploadProgress)
  const answer = await transfer({url: encodeURI(url), headers, body, timeout, onProgress, onRequest})
  if ('failure' in answer) throw new QXError({type: NetErrorType[answer.failure]})
  if (answer.status !== 200) throw new Error(`上传文件失败:${file.uri.startsWith('/') ? file.uri : file.name}`)
  return answer.text
}

function atMostEvery(ms: number, report: (sent: number, total: number) => void): typeof report {
  let last = Number.NEGATIVE_INFINITY
  return (sent, total) => {
    if (Date.now() - last < ms) return
    last = Date.now()
    report(sent, total)
  }
}
