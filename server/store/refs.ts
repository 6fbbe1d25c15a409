/*
 * Checks the ids in the rows of a request against the database, column by column, and throws a
 * refusal at the first that is missing, of another factory, void or of the wrong type. Disabled
 * records are gathered instead and handed back, and the caller passes them to `refuseDisabled`
 * when they are to stop him. Combinations of goods with colour and size come last, once the single
 * ids have been found. The rows in `old` excuse what was already chosen from the checks on type,
 * disabling and combination, but not from having to exist.
 */
import type {Books} from './books'
import {anyOf, name, oneOf, type Row, sql} from './db'
import {idsIn} from './fields'
import {Refusal} from './refusal'
import {type Column, captionOf, isBillRef, ownerOf, referredTable, typeFieldOf} from './tables'
import {titleOf} from './wire'

type Lines = Record<string, Row[]>

/**
 * A set, because its size is compared with the number of records found: fabric 7 on two lines must
 * count once. Null and missing values drop out, but a 0 stays and is looked up like an id.
 */
const idsOf = ({name, type}: Column, rows: Row[]): Set<number> =>
  new Set(rows.flatMap(row => (type === 'ids' ? idsIn(row[name]) : (row[name] ?? []))))

/**
 * Ids in a request must belong to the user's own factory, and nothing can rest on what is void. What is newly chosen must
 * be enabled and of the right type; what stood there before stays. Answers what is disabled: whoever copies an old record is
 * told of all that at once.
 */
export function checkRefs(
  books: Books,
  columns: Column[],
  rows: Row[],
  old: Row[],
  header: Row,
  lines: Lines,
): Disabled[] {
  const disabled: Disabled[] = []
  for (const column of columns) {
    if (column.type === 'files') refuseForeignFiles(books, column, rows)
    const table = referredTable(column)
    if (!table || column.computed) continue
    const ids = idsOf(column, rows)
    if (!ids.size) continue
    const found = find(books, column, table, ids)
    const title = titleOf(column)
    // Each id finds at most one row, so fewer rows than ids means that one is missing or another
    // factory's. This holds for old ids too.
    if (found.length !== ids.size || (isBillRef(column) && found.some(({flag}) => flag < 0)))
      throw new Refusal(`${title}不存在${isBillRef(column) ? '或已作废' : ''}`, 'gone')
    const before = idsOf(column, old)
    for (const record of found.filter(({id}) => !before.has(id))) {
      // Only bills are refused above for a negative flag; any other void record ends up here among
      // the disabled, when newly chosen.
      if (record.flag < 1 && !mayBeDisabled(column, header, lines))
        disabled.push({name: captionIn(books, column, record), title})
      refuseUnfit(books, column, record, header)
    }
  }
  // Must follow the loop above: the queries in `refuseOtherSkus` don't ask for the factory, and
  // its message names the goods.
  for (const column of columns) if (column.specs) refuseOtherSkus(books, column, column.specs, rows, old)
  return disabled
}

type Disabled = {name: string; title: string}

export function refuseDisabled(disabled: Disabled[]) {
  if (!disabled.length) return
  const names = [...new Set(disabled.map(({name}) => `“${name}”`))]
  const titles = [...new Set(disabled.map(({title}) => title))].join('、')
  throw new Refusal(
    `${names.join('')}已停用，请先启用${names.length > 1 ? '它们' : '它'}，或重新选择${titles}`,
    'disabled',
  )
}

const mayBeDisabled = (column: Column, header: Row, lines: Lines) =>
  isBillRef(column) ||
  column.lineOf ||
  (typeof column.retired === 'function' ? column.retired(header, lines) : column.retired)

const captionIn = ({db}: Books, {ref}: Column, {id}: Row): string =>
  db.get(sql`select ${name(captionOf(ref ?? ''))} name from ${name(ref ?? '')} where id = ${id}`)?.name

function refuseForeignFiles({db, who}: Books, column: Column, rows: Row[]) {
  // Pictures stand in one text, parted by commas: `a,b` in one row and `b` in another make two
  // ids, and two files must be found.
  const ids = new Set(rows.flatMap(row => (row[column.name] ? String(row[column.name]).split(',') : [])))
  if (!ids.size) return
  const known = db.get(sql`select count(*) n from file where id ${anyOf(ids)} and factoryId = ${who.factoryId}`)
  if (known?.n !== ids.size) throw new Refusal(`${column.title ?? '图片'}不存在，请重新上传`)
}

function find({db, who}: Books, {lineOf, of}: Column, table: string, ids: Set<number>): Row[] {
  // A line has no flag or factory of its own here: both are read from the bill that owns it.
  const place = lineOf
    ? sql`${name(table)} line join ${name(ownerOf(lineOf.kind).table)} owner on owner.id = line.billId`
    : sql`${name(table)} owner`
  const id = lineOf ? sql`line.id` : sql`owner.id`
  const type = of === undefined ? sql`null` : sql`owner.${name(typeFieldOf(table).name)}`
  // The plus keeps SQLite from going through all rows of the factory, which takes 300 times as long.
  return db.all(sql`select ${id} id, owner.flag, ${type} type from ${place}
    where +owner.factoryId = ${who.factoryId} and ${id} ${anyOf(ids)}`)
}

function refuseUnfit(books: Books, column: Column, record: Row, header: Row) {
  const {of, ref} = column
  if (of === undefined) return
  // `of` may be one type, several, or a function of the header. Types are compared as text, so 3
  // matches '3', and the message names the first one wanted.
  const wanted = [typeof of === 'function' ? of(header) : of].flat()
  if (wanted.some(one => String(one) === String(record.type))) return
  const typeName = typeFieldOf(ref ?? '').names?.[Number(wanted[0])]
  throw new Refusal(`“${captionIn(books, column, record)}”不是${typeName ?? titleOf(column)}`)
}

/** A fabric is bought and used only in a colour number in which it comes, a style only in its own colours and sizes. */
function refuseOtherSkus({db}: Books, column: Column, specs: string[], rows: Row[], old: Row[]) {
  // A missing colour or size counts as 0, so goods 7 in colour 3 without a size is 7,3,0.
  const skuOf = (row: Row) => [row[column.name], row[specs[0] ?? ''] ?? 0, row[specs[1] ?? ''] ?? 0]
  const before = new Set(old.map(row => skuOf(row).join()))
  const chosen = rows.filter(row => row[column.name] && !before.has(skuOf(row).join())).map(skuOf)
  if (!chosen.length) return
  const [matIds = [], spec1s = [], spec2s = []] = [0, 1, 2].map(i => [...new Set(chosen.map(sku => sku[i]))])
  // Three separate lists also find mixtures: asked for 7,3,0 and 8,4,0, this may bring 7,4,0 as
  // well. Hence the comparison of whole combinations below.
  const known = db.all(sql`select matId, spec1, spec2 from sku
    where matId ${anyOf(matIds)} and +spec1 ${oneOf(spec1s)} and +spec2 ${oneOf(spec2s)}`)
  const skus = new Set(known.map(({matId, spec1, spec2}) => [matId, spec1, spec2].join()))
  const [matId, spec1, spec2] = chosen.find(sku => !skus.has(sku.join())) ?? []
  if (!matId) return
  const nameOf = (table: string, id: number) =>
    db.get(sql`select ${name(captionOf(table))} name from ${name(table)} where id = ${id}`)?.name
  const goods = nameOf(column.ref ?? '', matId)
  // With neither colour nor size chosen there is nothing to name, and the message asks for a
  // choice instead.
  const names = [spec1, spec2].flatMap(id => (id ? nameOf('dict', id) : [])).join(' ')
  throw new Refusal(names ? `${goods}没有${names}，请重新选择` : `请选择${goods}的颜色或规格`)
}
