import type {Right} from '../operation'
import type {Kind, Table} from './kind'
import type {View} from './views'

type FieldType = 'text' | 'day' | 'time' | 'json' | 'number' | 'code' | 'ref' | 'ids' | 'files'

/** One column. `V` is what code sees in a record: decimals are whole numbers there (see num.ts). */
export type Field<V = any> = {
  type: FieldType
  /** Decimal places: 12.5 with four of them is stored as 125000. */
  digits: number
  title?: string
  need?: string
  search?: boolean
  order?: boolean
  computed?: boolean
  hidden?: boolean
  seenBy?: Right | Right[]
  signed?: boolean
  asText?: boolean
  names?: Record<number, string>
  /** The table whose ids stand here; or the lines of a kind. */
  ref?: Table | View
  lineOf?: {kind: Kind; list: string}
  partOf?: true
  holds?: string
  /** Never there: it only tells the compiler what `V` is. */
  value?: V
}

type Options = {
  /** For messages to the user: "单价不是有效的数字". */
  title?: string
  /** Found by `searchToken`; of ids, the names behind them. */
  search?: boolean
  /** Allowed in `orderBy`. */
  order?: boolean
  /** Who may see it, by any of these rights. To others it isn't answered, and their edits leave it as it is. */
  seenBy?: Right | Right[]
}
type Free = Options & {need?: undefined; computed?: undefined}
/** The title of a field that must be filled: "请填写" and this text. */
type Needed = Options & {need: string; computed?: undefined}
/** Set by the server's rules alone, never from a request; 0 or '' until then. */
type Computed = Options & {computed: true; need?: undefined} & Hidden
/** Never answered: for the server's own use. */
type Hidden = {hidden?: true}

/** A field with neither `need` nor `computed` may be empty: its value is null then. */
type Builder<V, More = unknown> = {
  (options: (Needed | Computed) & More): Field<V>
  (options?: Free & More): Field<V | null>
}

const builder = <V, More = unknown>(type: FieldType, digits = 0) =>
  ((options?: object) => ({type, digits, ...options})) as Builder<V, More>

/** Refuses numbers below zero unless `signed`. */
type Signed = {signed?: true}

export const text = builder<string>('text')
/** "2027-01-31" */
export const day = builder<string>('day')
/** "2027-01-31 09:30:00" */
export const time = builder<string>('time')
export const int = builder<number, Signed>('number')
export const qty = builder<number, Signed>('number', 4)
export const price = builder<number, Signed>('number', 4)
/** In cents. */
export const money = builder<number, Signed>('number', 2)
/** Conversion rates and shares. */
export const rate = builder<number, Signed>('number', 6)
/** Comma-joined ids of uploaded files; lists answer their addresses in `qzDocCaptions`. */
export const files = builder<string>('files')

/** A number with a fixed list of names, which become its caption. */
export function code(names: Record<number, string>, options: Needed | Computed): Field<number>
export function code(names: Record<number, string>, options?: Free): Field<number | null>
export function code(names: Record<number, string>, options?: object): Field {
  return {type: 'code', digits: 0, names, ...options}
}

/** What the server only keeps and hands back. `asText`: handed back as JSON text. */
export const json = <T>(options?: Options & Hidden & {asText?: boolean; computed?: true}): Field<T | null> => ({
  type: 'json',
  digits: 0,
  ...options,
})

type RefOptions = Options & {
  /** This is a part of that: it doesn't keep it from being made void, but is made void with it. */
  partOf?: true
  /** What is said when that can't be made void because of this. Otherwise: make this void first. */
  holds?: string
}

/** The id of a record of that table, of any bill, or of any trader. Its name becomes the caption. */
export function ref(table: Table | View, options: RefOptions & {need: string}): Field<number>
export function ref(table: Table | View, options?: RefOptions & {computed?: true}): Field<number | null>
export function ref(table: Table | View, options?: object): Field {
  return {type: 'ref', digits: 0, ref: table, ...options}
}

/** The id of a line of another bill, e.g. of the order line that is being received. */
export const lineRef = <K extends Kind>(
  kind: K,
  list: keyof K['lines'] & string,
  options?: RefOptions & {computed?: true},
): Field<number | null> => ({type: 'ref', digits: 0, lineOf: {kind, list}, ...options})

/** Comma-joined ids: "12,15". Filters match whole ids. */
export function ids(table: Table, options: Options & {need: string}): Field<string>
export function ids(table: Table, options?: Options & {computed?: true}): Field<string | null>
export function ids(table: Table, options?: object): Field {
  return {type: 'ids', digits: 0, ref: table, ...options}
}

/** The ids in a comma-joined text. */
export const idsIn = (text: string | null | undefined) => (text ? text.split(',').map(Number) : [])
