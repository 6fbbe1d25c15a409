import {isCancel, NetErrorType, QXError} from '@/core/request/errors'
import {type ResizeLimits, resizeImage} from '@/platform/image-resizer'
import {type LocalFile, localFileContent, transfer, uploadInBackground} from '@/platform/transfer'

type UploadOptions = {
  /** Milliseconds in which nothing of an attempt moves. */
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
  cancelHandle?: (request: {abort: () => void}) => void
  /** On an iPhone: whether it goes on while the app is in the background. Without it, yes. */
  iOSBackgroundTask?: boolean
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
  for (let attempt = 0; ; attempt++) {
    const text = await send(addresses[attempt % addresses.length] ?? '', local, options).catch(error => {
      if (attempt >= repeatTimes || isCancel(error) || isTooLarge(error)) throw error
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
  let current = await readable(localFile(picture))
  for (let pass = 0; compress && pass < mostPasses; pass++) {
    const smaller = await resizeImage(localFile(current), {maxWidth: 1080, maxHeight: 1920, quality: 0.8, ...limits})
    current = smaller.file
    if (smaller.size <= smallEnough) break
  }
  return uploadFile(url, current, {repeatTimes: 1, httpHeader: {'Content-Type': 'multipart/form-data'}, ...options})
}

/** Kinds that not every device shows. */
const rare = /[./](hei[cf]|avif|bmp|tiff?|dng)$/i

/** Whoever has such a picture can mostly read it: it becomes a JPEG there. Where that fails the server says so. */
async function readable(picture: LocalFile): Promise<LocalFile> {
  if (![picture.uri, picture.name, picture.type].some(text => rare.test(text ?? ''))) return picture
  const asItIs = {maxWidth: Number.POSITIVE_INFINITY, maxHeight: Number.POSITIVE_INFINITY, quality: 0.9}
  return resizeImage(picture, asItIs).then(
    ({file}) => file,
    () => picture,
  )
}

function localFile(file: string | LocalFile): LocalFile {
  const {uri, name, type} = typeof file === 'string' ? {uri: file, name: undefined, type: undefined} : file
  const path = uri?.replace(/^file:\/\//, '') ?? ''
  return {uri: path, name: name || path.slice(path.lastIndexOf('/') + 1), type}
}

/** What a server, or the proxy in front of it, answers to more than it takes. */
const tooLarge = 413
const isTooLarge = (error: unknown) => error instanceof QXError && error.errorCode === -tooLarge

const isForm = ({httpHeader}: UploadOptions) => httpHeader?.['Content-Type'] === 'multipart/form-data'

/** The system writes a form's type itself: only it knows what parts the form from each other. */
function headersFor(options: UploadOptions): Record<string, string> {
  const {'Content-Type': contentType = 'application/octet-stream', ...headers} = options.httpHeader ?? {}
  return isForm(options) ? headers : {...headers, 'Content-Type': contentType}
}

async function contentFor(file: LocalFile, options: UploadOptions): Promise<XMLHttpRequestBodyInit> {
  if (!isForm(options)) return localFileContent(file)
  const form = new FormData()
  form.append(file.name, await localFileContent({...file, type: 'application/octet-stream'}))
  for (const [field, value] of Object.entries(options.extraFormData ?? {})) form.append(field, value)
  return form
}

async function send(address: string, file: LocalFile, options: UploadOptions): Promise<string> {
  const {timeout = 60_000, uploadProgress, cancelHandle: onRequest, iOSBackgroundTask = true} = options
  const onProgress = uploadProgress && atMostEvery(250, uploadProgress)
  const request = {url: encodeURI(address), headers: headersFor(options), timeout, onProgress, onRequest}
  const answer =
    iOSBackgroundTask && uploadInBackground
      ? await uploadInBackground({...request, file, form: isForm(options) ? (options.extraFormData ?? {}) : undefined})
      : await transfer({...request, body: await contentFor(file, options)})
  if ('failure' in answer) throw new QXError({type: NetErrorType[answer.failure]})
  if (answer.status === tooLarge)
    throw new QXError({
      message: '文件过大，请换一个小一些的',
      errorCode: -tooLarge,
      type: NetErrorType.requestSettingError,
    })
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
