import {randomBytes} from 'node:crypto'
import type {Who} from '../people/sessions'
import type {Books} from '../store/books'
import {type Db, sql} from '../store/db'
import {fromInt} from '../store/num'
import {now} from '../time'
import type {BillName} from './bills'

export type Table = {
  title?: string
  /** The id of a file: what the table is about. */
  picture?: string
  head: string[]
  rows: string[][]
  /** What is remarked on each row: it stands below it in full width, and takes no room from the others. */
  remarks?: string[]
  /** A cell may have several lines, such as one for each unit. */
  total?: string[]
  /** How many of the columns hold texts. The others hold numbers. */
  texts: number
  /** Shares of the columns in what their texts leave of the width. By itself all get as much. */
  widths?: number[]
}

/** So many columns of a grid can still be read on A4. */
const mostColumns = 15

/** A grid with more sizes goes on below itself, its sums at the end of the last part; in `least` parts, where these are more. */
export function folded(table: Table, least = 1): Table[] {
  const {title, picture, head, rows, total, texts} = table
  const parts = Math.max(least, Math.ceil((head.length - 1) / (mostColumns - 1)))
  if (texts !== 1 || parts < 2) return [table]
  const size = Math.ceil((head.length - 1) / parts)
  return Array.from({length: parts}, (_, part) => {
    const cut = ([name = '', ...cells]: string[]) => [name, ...cells.slice(part * size, (part + 1) * size)]
    return {
      ...(!part && {title, picture}),
      texts,
      head: cut(head),
      rows: rows.map(cut),
      total: total && cut(total),
    }
  })
}

/** A bill on A4. */
export type Sheet = {
  kind: 'sheet'
  company: string
  title: string
  /** '' where there is none: a statement. */
  no: string
  facts: [name: string, value: string][]
  /** The id of a file. */
  picture?: string
  tables: Table[]
  /** Of all tables together. */
  sums?: [name: string, value: string][]
  /** Who signs below, and once he has, the file of his signature and when that was. It `isLost` where the bill was changed since. */
  sign?: {title: string; picture?: string; at?: string; isLost?: boolean}
  /** It says so above all else, and asks for no signature. */
  isVoid?: boolean
  /** It says so above all else: nothing more is awaited of it. */
  isFinished?: boolean
}

/** With an EAN-13 below its lines, or a QR code beside them. */
export type Label = {
  /** Which style it is: its number, or its name where it has none. */
  title: string
  /** What stands behind the number, as much of it as there is room for. */
  name?: string
  /** What tells it from those beside it, each as large as it fits on a line of its own. Labels of before have none. */
  marks?: string[]
  lines: string[]
  /** Who does what to it, one after another. */
  steps?: string[]
  barcode?: string
  /** What stands before its "-" is printed beside it, for who has to type it. */
  qr?: string
  copies: number
}
/** What a hand types where no camera reads the code any more. */
export const typedOf = (qr: string) => qr.split('-')[0] ?? ''
export type Labels = {kind: 'labels'; title: string; labels: Label[]}

/** A bill as it is whenever somebody looks at it: what was changed or made void never looks valid. */
export type BillLink = {
  kind: 'bill'
  bill: BillName
  id: number
  /** With whom it was shared: the link ends where the bill has gone to another. */
  partner?: number
  /** Who prints it, and sees in it what he may see. */
  reader?: number
}

export type Document = Sheet | Labels | BillLink

export const documentAddress = ({address}: Who, token: string) => `${address}document/${token}.pdf`

/** For a link that nobody can guess. Letters and digits alone: phones leave a sign at a link's end out of it. */
export const secretWord = () => randomBytes(15).toString('hex')

/** Keeps a document as it is now. Whoever has the address that this answers sees it there as a PDF. */
export function publish({db, who}: Books, document: Document): string {
  const token = db.get(sql`insert into document
    values(${secretWord()}, ${who.factoryId}, ${JSON.stringify(document)}, ${now()})
    on conflict(factoryId, content) do update set at = excluded.at returning token`)?.token
  return documentAddress(who, token)
}

/** As it stands at the head of every bill. */
export const companyName = ({db, who}: Books): string =>
  db.get(sql`select tenantName from factory where id = ${who.factoryId}`)?.tenantName ?? ''

const money = new Intl.NumberFormat('zh-CN', {minimumFractionDigits: 2, maximumFractionDigits: 2})

/** As it stands in every column of money: "3,130,260.00". */
export const moneyCell = (yuan: number) => money.format(yuan)
export const centsCell = (cents: number) => moneyCell(fromInt(cents, 2))

/** So long a shared page or PDF can be opened after it was last shared. */
export const sharedDays = 90

export type Published = {document: Document; factoryId: number; at: string}

/** Some phones take for a part of the link what somebody has written behind it: "…，请签字". */
export function published(db: Db, link: string): Published | undefined {
  const [token = ''] = /^[\w-]*/.exec(link) ?? []
  const row = db.get(
    sql`select factoryId, content, at from document where token = ${token} and at > ${now(-sharedDays)}`,
  )
  return row && {document: JSON.parse(row.content), factoryId: row.factoryId, at: row.at}
}
