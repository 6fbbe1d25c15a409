import {hearServerTime} from '../date/serverClock'
import {NetErrorType, QXError} from './errors'
import {sessionHeader} from './sessionHeader'

export {isCancel, NetErrorType, QXError} from './errors'

/** The server's answer to every request. A negative `code` is a refusal, whose `msg` the user reads. */
export type ApiResult<Data = any> = {
  code: number
  msg?: string
  msgId?: string
  globalId?: string
  data: Data
  /** Another than before when the user may do more or less since. */
  rights?: string
}

type Params = Record<string, unknown>

export type RequestOptions = {
  /** Milliseconds for each attempt. */
  timeout?: number
  /** Further attempts after one that failed. */
  repeatTimes?: number
  /** It changes nothing: what the network has lost is asked again twice, however often others are repeated. */
  onlyReads?: boolean
  httpHeader?: Record<string, string>
  /** Fields that belong into the address; some callers put them among the parameters, under the same name. */
  urlParams?: Params
  signal?: AbortSignal
}

/** One finished request, for the log. */
export type RequestRecord = {
  requestData: Params
  responseData?: ApiResult
  error?: unknown
  /** The HTTP status; absent when there was no answer at all. */
  status?: number
  time: number
}

type Config = {
  baseURL: string
  serverList: readonly string[]
  timeout: number
  repeatTimes: number
  commonParams: Params
  /** Whether a request may go there at all. */
  isAllowed: (url: string) => boolean
  /** What is sent, and to which address. */
  requestInterceptor: (params: Params, url: string) => Params
  resultErrorInterceptor: (error: QXError, failure: {response?: ApiResult}) => QXError
  defaultResultFilterInterceptor: (answer: ApiResult) => Promise<ApiResult>
  logInterceptor: (record: RequestRecord) => void
}

type Servers = Pick<Config, 'baseURL' | 'serverList'>

const startConfig: Config = {
  baseURL: '',
  serverList: [],
  timeout: 15_000,
  repeatTimes: 0,
  commonParams: {},
  isAllowed: () => true,
  requestInterceptor: params => params,
  resultErrorInterceptor: error => error,
  defaultResultFilterInterceptor: async answer => answer,
  logInterceptor: () => {},
}

/** `date` is when the server answered, by its own clock. */
type Attempt = {answer?: ApiResult; status?: number; date?: string | null; error?: QXError}

/** A server that has lost its power is silent; one whose program has ended refuses at once. */
const noAnswer = [NetErrorType.network, NetErrorType.timeout]

const isFullAddress = (path: string) => /^https?:\/\//.test(path)

/**
 * Sends what the app asks of the server. When the server in use can't be reached, the next request (or the next
 * attempt of this one) goes to the next server of the list. But for what only reads it never sends twice unasked: a
 * lost answer is no lost request, and a bill must not be booked twice.
 */
export class RequestClient {
  private config = startConfig
  /** The place in `serverList` of the server in use. */
  private server = 0
  /** It has answered, and nothing says since that it is gone. */
  private isThere = false

  /** May be called any number of times. */
  init() {}

  setRequestConfig(changes: Partial<Config>) {
    if (changes.baseURL !== undefined && changes.baseURL !== this.config.baseURL) this.use(0, false)
    this.config = {...this.config, ...changes}
  }

  post<T = any>(path: string, params: Params = {}, options: RequestOptions = {}): Promise<ApiResult<T>> {
    return this.send('POST', path, params, options)
  }
  get<T = any>(path: string, params: Params = {}, options: RequestOptions = {}): Promise<ApiResult<T>> {
    return this.send('GET', path, params, options)
  }
  postFullUrl<T = any>(url: string, params: Params = {}, options: RequestOptions = {}): Promise<ApiResult<T>> {
    return this.send('POST', url, params, options)
  }

  private async send(method: 'GET' | 'POST', path: string, params: Params, options: RequestOptions) {
    const {config} = this
    const {urlParams, ...sent} = config.requestInterceptor({...config.commonParams, ...params}, this.fullAddress(path))
    const inAddress = {...options.urlParams, ...(urlParams as Params | undefined)}
    const begun = Date.now()
    let last: Attempt = {}
    const repeatTimes = options.repeatTimes ?? config.repeatTimes
    for (let repeated = 0; ; repeated++) {
      const {server} = this
      const askedAt = Date.now()
      const asked = {...options, urlParams: inAddress}
      // A full address is somebody else's server.
      const isOurs = !isFullAddress(path)
      const asksAll = isOurs && !!options.onlyReads && !this.isThere
      last = asksAll
        ? await this.askAll(method, path, sent, asked)
        : await this.attempt(method, this.fullAddress(path), sent, asked)
      if (isOurs && !last.error) {
        // Another may be in use by now, of which it says nothing.
        if (server === this.server) this.isThere = true
        hearServerTime(last.date, askedAt)
      }
      if (!last.error || last.error.type === NetErrorType.cancelled) break
      // Of several requests that fail together only the first moves on.
      if (noAnswer.includes(last.error.type) && server === this.server && isOurs) this.use(server + 1, false)
      if (repeated >= repeatTimes + (options.onlyReads ? this.freeRepeats(last.error, isOurs && !asksAll) : 0)) break
    }
    const {answer, status, error} = last
    config.logInterceptor({
      requestData: {...inAddress, ...sent},
      responseData: answer,
      error,
      status,
      time: Date.now() - begun,
    })
    if (error) throw config.resultErrorInterceptor(error, {response: answer})
    return config.defaultResultFilterInterceptor(answer as ApiResult)
  }

  private freeRepeats({type}: QXError, mayHaveOther: boolean) {
    if (type === NetErrorType.network) return 2
    // After a timeout the user has waited long enough, unless another server may answer at once.
    return type === NetErrorType.timeout && mayHaveOther && new Set(this.config.serverList).size > 1 ? 1 : 0
  }

  private use(server: number, isThere: boolean) {
    this.server = server
    this.isThere = isThere
  }

  /**
   * Until one has answered nobody knows which can be reached: outside the factory the server in the house is silent. So
   * all are asked at once, and the first to answer is used from then on.
   */
  private askAll(method: string, path: string, sent: Params, options: RequestOptions) {
    const servers = serversOf(this.config)
    const bases = new Set(servers)
    let left = bases.size
    return new Promise<Attempt>(resolve => {
      bases.forEach(async base => {
        const attempt = await this.attempt(method, base + path, sent, options)
        left--
        if (!attempt.error && !this.isThere) this.use(servers.indexOf(base), true)
        if (!attempt.error || !left) resolve(attempt)
      })
    })
  }

  private async attempt(method: string, url: string, sent: Params, options: RequestOptions): Promise<Attempt> {
    if (!this.config.isAllowed(url)) return {error: new QXError({type: NetErrorType.insecure})}
    let status: number | undefined
    const stop = stopper(options.timeout ?? this.config.timeout, options.signal)
    try {
      const {sessionId, ...shown} = method === 'GET' ? sent : {}
      const inUrl = {...options.urlParams, ...shown}
      const session: Record<string, string> = sessionId ? {[sessionHeader]: String(sessionId)} : {}
      const response = await fetch(withQuery(url, inUrl), {
        method,
        signal: stop.signal,
        headers: {'Content-Type': 'application/json', ...session, ...options.httpHeader},
        body: method === 'GET' ? undefined : JSON.stringify(sent),
      })
      status = response.status
      const answer = readAnswer(await response.text())
      if (response.ok && answer) return {answer, status, date: response.headers.get('date')}
      return {answer, status, error: new QXError({type: response.ok ? NetErrorType.badAnswer : NetErrorType.http})}
    } catch (cause) {
      return {status, error: new QXError({type: stop.reason() ?? NetErrorType.network, cause})}
    } finally {
      stop.release()
    }
  }

  private fullAddress(path: string) {
    return isFullAddress(path) ? path : this.serverInUse(this.config) + path
  }

  /** The one of these that has last answered. */
  serverInUse(config: Servers) {
    const servers = serversOf(config)
    return servers[this.server % servers.length] ?? config.baseURL
  }
}

/** In the order in which they step in for each other. None does for an address that is not of the list. */
function serversOf({baseURL, serverList}: Servers) {
  const first = serverList.indexOf(baseURL)
  return first < 0 ? [baseURL] : [...serverList.slice(first), ...serverList.slice(0, first)]
}

/** Ends a request that takes too long or that its caller no longer wants, and remembers which it was. */
function stopper(timeout: number, cancel?: AbortSignal) {
  const controller = new AbortController()
  let reason: NetErrorType | undefined
  const stop = (why: NetErrorType) => () => {
    reason ??= why
    controller.abort()
  }
  const cancelled = stop(NetErrorType.cancelled)
  const timer = setTimeout(stop(NetErrorType.timeout), timeout)
  if (cancel?.aborted) cancelled()
  cancel?.addEventListener('abort', cancelled)
  return {
    signal: controller.signal,
    reason: () => reason,
    release() {
      clearTimeout(timer)
      cancel?.removeEventListener('abort', cancelled)
    },
  }
}

function readAnswer(text: string): ApiResult | undefined {
  try {
    const answer = JSON.parse(text)
    return typeof answer === 'object' && answer !== null ? answer : undefined
  } catch {
    return undefined
  }
}

function withQuery(url: string, fields: Params) {
  const query = Object.entries(fields)
    .filter(([, value]) => value !== undefined && value !== null)
    .map(
      ([key, value]) =>
        `${key}=${encodeURIComponent(typeof value === 'object' ? JSON.stringify(value) : String(value))}`,
    )
  if (!query.length) return url
  return url + (url.includes('?') ? '&' : '?') + query.join('&')
}

/** The app's one client. */
export const request = new RequestClient()
