import type {ReactElement} from 'react'
import type {Figure} from '@/component/basics/figures'
import type {BillRowConfig} from '@/component/lists/bill-list-item-view'
import type {BillState} from '@/component/lists/bill-list-item-view/state'
import type {Product} from '@/component/pictures/product-line'
import type {At, Drawn, Told} from '@/component/screens/screen'
import type {TitledTable} from './quantityTables'

export type DetailAt<S> = At<S> & {
  /** Loads the record anew, as after it was changed. */
  reload: () => void
}

export type DetailCard = {
  title?: string
  body?: Drawn
  /** At the title's right: a sum, a chip. */
  side?: Drawn
  /** Opens all that the card tells in short; the whole line of the title can then be pressed. */
  more?: {title: string; open: () => void}
}

/** What stands below the facts, in this order. */
export type DetailCards<S> = {
  /** What the tables are about: a style. */
  product?: (at: DetailAt<S>) => Product | undefined
  /** Quantities by colour and size, below the product in its card. One without any quantity is left out. */
  tables?: (at: DetailAt<S>) => (TitledTable | false | undefined)[]
  /** Over both of them. */
  tablesTitle?: string
  /** At that title's right. */
  tablesSide?: (at: DetailAt<S>) => Drawn
  /** A card for each line; the first one has the title. */
  lines?: {title: string; card: (at: DetailAt<S>) => BillRowConfig<S extends {lines: (infer L)[]} ? L : never>[]}
  /** What else: titled cards. */
  cards?: (at: DetailAt<S>) => (DetailCard | false | undefined)[]
  /** What brings cards of its own, with a store of its own: rows of a period. */
  below?: (at: DetailAt<S>) => Drawn
}

/** One of several parts of a record. */
export type DetailTab<S> = DetailCards<S> & {
  title: string
  /** Who may see it. */
  right?: {id: string}
  /** A list in place of cards; given all that stands above it, which scrolls along as its `header`. */
  list?: (header: ReactElement) => ReactElement
}

export type DetailTable<S> = DetailCards<S> & {
  /** Where the route has the record's id, if not as `id`: "outBillId", "billInfo.id". */
  idAt?: string
  title: Told<string, S>
  /** Tells the store what the route brought, before anything is loaded. */
  setUp?: (at: At<S>) => void
  /** Above the facts, where it is not 单据详情. */
  heading?: Told<string | undefined, S>
  /** Beside the heading; as a rule only a voided bill says so. */
  state?: (at: DetailAt<S>) => BillState | undefined
  /** What the whole record is about, over its figures: a material, a style. */
  about?: (at: DetailAt<S>) => Product | undefined
  /** The two to four numbers that matter. */
  figures?: (at: DetailAt<S>) => Figure[]
  /** What else is known, described as the lines of a bill's card are. */
  facts: (at: DetailAt<S>) => BillRowConfig<S extends {record?: infer R} ? R : never>[]
  /** Cards that stay in sight above the tabs. */
  attached?: DetailCards<S>['cards']
  /** Parts that are shown one at a time, each with cards of its own or a list. */
  tabs?: (at: DetailAt<S>) => (DetailTab<S> | false | undefined)[]
  /** At the header's right. */
  right?: (at: DetailAt<S>) => Drawn
  /** Buttons at the foot. */
  foot?: (at: DetailAt<S>) => Drawn
}
