import {type ApiResult, type RequestOptions, request} from '@/core/request/client'
import type {OperationOf} from '../../../server/ops'
import {formFields} from './formFields'
import {heard} from './heard'
import {onlyReads} from './operations/reads'
import {printingOnce} from './prints'

/** One operation of the server. It depends on no object, so it may be handed around and called later. */
export type ApiMethod<Answers = any, Asks = any> = (params?: Asks) => Promise<ApiResult<Answers>>

/** What it answers: `type Totals = AnswerOf<FinApi['fetchTotals']>`. */
export type AnswerOf<Method> = Method extends ApiMethod<infer Answers, any> ? Answers : never
/** A row of what it answers, as a list shows it. */
export type RowFrom<Method> = AnswerOf<Method> extends {rows: (infer Row)[]} ? Row : never

/** A row of either of two lists: what only one of them has may be missing. */
export type Either<A, B> = {[K in Exclude<keyof A & keyof B, Lacking<A, B>>]: OfEither<A, B, K>} & {
  [K in Lacking<A, B>]?: OfEither<A, B, K>
} & Partial<Omit<A, keyof B> & Omit<B, keyof A>>
type Lacking<A, B> = {[K in keyof A & keyof B]: true extends MayLack<A[K]> | MayLack<B[K]> ? K : never}[keyof A &
  keyof B]
type MayLack<V> = 0 extends 1 & V ? false : undefined extends V ? true : false
type OfEither<A, B, K extends keyof A & keyof B> = K extends 'qzCaption' | 'qzDocCaptions'
  ? NonNullable<A[K]> & NonNullable<B[K]>
  : A[K] | B[K]

/** What may be asked and what is answered comes from the server's own descriptions: a misspelt field doesn't compile. */
type MethodOf<Key> =
  OperationOf<Key> extends {asks?: infer Asks; answers?: infer Answers}
    ? ApiMethod<unknown extends Answers ? any : NonNullable<Answers>, unknown extends Asks ? any : NonNullable<Asks>>
    : ApiMethod<Known<Answered<OperationOf<Key>>>>

type Work<Answers> = (...asked: any) => Answers
type Answered<Operation> = Operation extends {run: Work<infer Answers>} | {open: Work<infer Answers>}
  ? Answers
  : Operation extends {wait: Work<Promise<infer Answers>>}
    ? Answers
    : unknown

/** As far as the server has described it: a row of any fields stays one. */
type Known<T> = unknown extends T
  ? any
  : T extends readonly (infer Item)[]
    ? Known<Item>[]
    : T extends object
      ? string extends keyof T
        ? Wide<T>
        : {[K in keyof T]: Known<T[K]>}
      : T

/** By ids or codes, whose values are known, or not even these. */
type Wide<T> = T extends Record<string, infer V> ? (unknown extends V ? any : T) : any

type Extra = RequestOptions & {
  method?: 'get' | 'post'
  /** Sent with every call; the caller's fields of the same name win. */
  fixed?: object
}

/**
 * The class of an API table: one method for each entry. Classes that extend it carry `@injectable()`, so that every
 * store which names one in its constructor is given it.
 */
export function apiTable<const Names extends Record<string, string>>(
  operations: Names,
  extras: {[K in keyof Names]?: Extra} = {},
) {
  const build = () =>
    Object.entries(operations).map(([name, apiKey]): [string, ApiMethod] => {
      const {method = 'post', fixed, ...own} = extras[name] ?? {}
      const options = onlyReads(apiKey) ? {onlyReads: true, ...own} : own
      const named = ({jsonParam}: {jsonParam?: unknown}) =>
        jsonParam && !onlyReads(apiKey) ? {formFields: formFields(jsonParam)} : {}
      const call: ApiMethod = params =>
        printingOnce({apiKey, ...fixed, ...params}, asked =>
          heard(apiKey, asked, () => request[method]('api.do', {...asked, ...named(asked)}, options)),
        )
      return [name, call]
    })
  // Made with the first of its objects: the app's first screen needs two tables of eighteen.
  let methods: Record<string, ApiMethod> | undefined
  return class {
    constructor() {
      methods ??= Object.fromEntries(build())
      Object.assign(this, methods)
    }
  } as new () => {readonly [K in keyof Names]: MethodOf<Names[K]>}
}
