export enum NetErrorType {
  /** The server answered and refused. */
  requestSettingError = 'requestSettingError',
  /** No server was reached. */
  network = 'network',
  timeout = 'timeout',
  /** An HTTP status that is no success. */
  http = 'http',
  /** An answer that is not what the server promises to send. */
  badAnswer = 'badAnswer',
  /** An address without encryption that the user has not asked for. */
  insecure = 'insecure',
  cancelled = 'cancelled',
}

const messages: Record<NetErrorType, string> = {
  [NetErrorType.requestSettingError]: '操作失败，请稍后重试',
  [NetErrorType.network]: '网络不可用，请检查网络后重试',
  [NetErrorType.timeout]: '网络太慢，服务器没有回应，请稍后重试',
  [NetErrorType.http]: '服务器出错，请稍后重试',
  [NetErrorType.badAnswer]: '服务器的回答无法识别，请检查服务器地址',
  [NetErrorType.insecure]: '该地址没有加密，不能使用，请检查服务器地址',
  [NetErrorType.cancelled]: '已取消',
}

type QXErrorFields = {
  message?: string
  errorCode?: number
  msgId?: string
  /** What a refusal is about, where the app needs to know more than its sentence. */
  data?: unknown
  type: NetErrorType
  /** For the log: it may be a mistake of ours that looks like a lost network. */
  cause?: unknown
}

/** What a request is rejected with. The screen shows `message`; an empty one means that the user knows already. */
export class QXError extends Error {
  errorCode?: number
  /** The server's name for a refusal: "stale", "exists" ... */
  msgId?: string
  data?: unknown
  type: NetErrorType

  constructor({message, errorCode, msgId, data, type, cause}: QXErrorFields) {
    super(message ?? messages[type], cause ? {cause} : undefined)
    this.name = 'QXError'
    this.errorCode = errorCode
    this.msgId = msgId
    this.data = data
    this.type = type
  }
}

const unanswered = [NetErrorType.network, NetErrorType.timeout, NetErrorType.http, NetErrorType.badAnswer]

/** The server has not said anything of what it was asked. */
export const isUnanswered = (error: unknown): error is QXError =>
  error instanceof QXError && unanswered.includes(error.type)

/** The server has answered, and done nothing. */
export const isRefused = (error: unknown): error is QXError =>
  error instanceof QXError && error.type === NetErrorType.requestSettingError

/** The server's name for why it has refused something, where it has one. */
export const refusalOf = (error: unknown) => (isRefused(error) ? error.msgId : undefined)

/** Some records that the user should look at before he saves, and the first of them; `skus` of what he enters belong to it. */
export type Asked = {
  ids: number[]
  first: {id: number; billNo: string; type: string; skus?: string[]}
  /** Where a yes can mean several things: the chosen `answer` is sent with it. */
  choices?: {title: string; answer: object}[]
}

/** The server has saved nothing: it asks whether that is meant. */
export const askedBy = (error: unknown) =>
  refusalOf(error) === 'asks' ? ((error as QXError).data as Asked) : undefined

/** Why some of what was sent can't be done, by their ids: without them the rest can. */
export type Refused = Record<number, string>

export const refusedOf = (error: unknown): Refused =>
  (isRefused(error) && (error.data as {refused?: Refused} | undefined)?.refused) || {}

export const isCancel = (error: unknown) => error instanceof QXError && error.type === NetErrorType.cancelled
