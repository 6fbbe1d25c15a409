import type {Right} from '../request/operation'
import type {Row} from './db'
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
  isPhone?: boolean
  order?: boolean
  computed?: boolean
  hidden?: boolean
  seenBy?: Right | Right[]
  signed?: boolean
  whole?: boolean
  amount?: string
  /** Of goods that are bought in another unit than that in which they are kept. */
  unit?: 'stock' | 'purchase'
  zero?: boolean
  once?: boolean
  key?: boolean
  asText?: boolean
  names?: Record<number, string>
  /** The table whose ids stand here; or the lines of a kind. */
  ref?: Table | View
  lineOf?: {kind: Kind; list: string}
  of?: TypeOf
  retired?: Retired
  specs?: string[]
  partOf?: true
  holds?: string
  /** Never there: it only tells the compiler what `V` is. */
  value?: V
}

/** By the bill's header and all its lines. */
type Retired = boolean | ((header: Row, lines: Record<string, Row[]>) => boolean)

type Options = {
  /** For messages to the user: "单价不是有效的数字". */
  title?: string
  /** Found by `searchToken`; of ids, the names behind them. */
  search?: boolean
  /** Found with and without blanks. */
  isPhone?: true
  /** Allowed in `orderBy`. */
  order?: boolean
  /** Who may see it, by any of these rights. To others it isn't answered, and their edits leave it as it is. */
  seenBy?: Right | Right[]
  /** Set when the record or line is made; an edit leaves it, whatever it sends. */
  once?: true
  /** Of lines: what tells them apart. A line that comes without its id is known by it, and none may come twice. */
  key?: true
}
type Free = Options & {need?: undefined; computed?: undefined; amount?: undefined}
/** The title of a field that must be filled: "请填写" and this text. */
type Needed = Options & {need: string; computed?: undefined}
/** Set by the server's rules alone, never from a request; 0 or '' until then. */
type Computed = Options & {computed: true; need?: undefined} & Hidden
/** Never answered: for the server's own use. */
type Hidden = {hidden?: true}
/**
 * The title of what a bill or a line is about: "请输入" and this text. A line without any such amount is left out, and
 * one must remain. With `zero` 0 counts as one, else it doesn't.
 */
type Amount = Options & {amount: string; zero?: true; need?: undefined; computed?: undefined}

/** A field with neither `need` nor `computed` may be empty: its value is null then. */
type Builder<V, More = unknown> = {
  (options: (Needed | Computed) & More): Field<V>
  (options?: Free & More): Field<V | null>
}
/** An `amount` that is left out beside another one is 0. */
type NumberBuilder = ((options: Amount & Signed) => Field<number>) & Builder<number, Signed>

const builder = <V, More = unknown>(type: FieldType, digits = 0) =>
  ((options?: object) => ({type, digits, ...options})) as Builder<V, More>

const numbers = (digits: number, more?: object) =>
  ((options?: object) => ({type: 'number', digits, ...more, ...options})) as NumberBuilder

/** Refuses numbers below zero unless `signed`. */
type Signed = {signed?: true; unit?: 'purchase'}

export const text = builder<string>('text')
/** "2027-01-31" */
export const day = builder<string>('day')
/** "2027-01-31 09:30:00" */
export const time = builder<string>('time')
export const int = numbers(0)
/** In the unit in which the goods are kept, unless it says `unit: 'purchase'`. */
export const qty = numbers(4, {unit: 'stock'})
/** A quantity of what can't be halved. */
export const pieces = numbers(4, {whole: true})
export const price = numbers(4)
/** In cents. */
export const money = numbers(2)
/** Conversion rates and shares. */
export const rate = numbers(6)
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

/** Which type a record must have to be chosen; of a bill's field also by the bill, of a line's by the bill's header. */
type TypeOf = string | number | (string | number)[] | ((header: Row) => string | number)

/** Entries of all dictionaries stand in one table, so a reference says of which it takes. */
type ChosenFrom<T> = T extends 'dict' ? {of: TypeOf} : {of?: TypeOf}

type RefOptions<T> = Options &
  ChosenFrom<T> & {
    /**
     * What is newly chosen must be enabled; what stood there before may have been disabled since. With this, a disabled
     * one can be chosen too: to finish what it left open.
     */
    retired?: Retired
    /** Of a material or style: the line's fields that with it make the SKU, which must be one in which it comes. */
    specs?: string[]
    /** This is a part of that: it doesn't keep it from being made void, but is made void with it. */
    partOf?: true
    /** What is said when that can't be made void because of this. Otherwise: make this void first. */
    holds?: string
  }
type FromRules = Options & {computed: true}

/** The id of a record of that table, of any bill, or of any trader. Its name becomes the caption. */
export function ref<T extends Table | View>(table: T, options: RefOptions<T> & {need: string}): Field<number>
export function ref<T extends Table | View>(
  table: T,
  ...options: T extends 'dict' ? [RefOptions<T> | FromRules] : [(RefOptions<T> | (RefOptions<T> & FromRules))?]
): Field<number | null>
export function ref(table: Table | View, options?: object): Field {
  return {type: 'ref', digits: 0, ref: table, ...options}
}

/** The id of a line of another bill, e.g. of the order line that is being received. */
export const lineRef = <K extends Kind>(
  kind: K,
  list: keyof K['lines'] & string,
  options?: Omit<RefOptions<Table>, 'of'> & {computed?: true},
): Field<number | null> => ({type: 'ref', digits: 0, lineOf: {kind, list}, ...options})

/** Comma-joined ids: "12,15". Filters match whole ids. */
export function ids<T extends Table>(table: T, options: Options & ChosenFrom<T> & {need: string}): Field<string>
export function ids<T extends Table>(
  table: T,
  ...options: T extends 'dict' ? [(Options & ChosenFrom<T>) | FromRules] : [(Options | FromRules)?]
): Field<string | null>
export function ids(table: Table, options?: object): Field {
  return {type: 'ids', digits: 0, ref: table, ...options}
}

/** The ids in a comma-joined text. */
export const idsIn = (text: string | null | undefined) => (text ? text.split(',').map(Number) : [])
