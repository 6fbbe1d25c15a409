/*
 * Builds the sheets for work given to outside factories: the order that goes out and the receipt
 * for what comes back. Both go through one common step that finds the style by way of the
 * production plan and fills in the facts, while each brings its own tables of quantities. The
 * order then has its contents replaced by those that were signed, as far as the reader may see
 * them, and gets its signature last.
 */
import {yuan} from '@/core/numberUtil'
import {type StyleInfo, styleInfos} from '../figures/styleInfo'
import {qualities} from '../fixed/goods'
import {outsourcers} from '../kinds/material/buyers'
import type {Books} from '../store/books'
import {type Row, sql} from '../store/db'
import {idsIn} from '../store/fields'
import {sum} from '../store/num'
import {addAddress} from './addresses'
import {companyName, type Sheet, type Table} from './document'

type Line = {spec1Id: number; spec2Id: number; num: number}

/** Quantities as a workshop reads them: a row for each colour, a column for each size. */
export function gridOf(style: Row, lines: Line[], title?: string, sumName = '合计'): Table {
  // Names and ids are two lists in the same order, so they are paired before the unused ones are
  // filtered out. With ids 4, 5, 6 and names S, M, L, lines for 5 alone give the column M;
  // filtering first would call it S.
  const columnsOf = (field: 'spec1' | 'spec2') => {
    const names: string[] = style[`${field}Names`].split(',')
    return idsIn(style[`${field}Ids`])
      .map((id, at) => ({id, name: names[at] ?? ''}))
      .filter(({id}) => lines.some(line => line[`${field}Id`] === id))
  }
  const [colors, sizes] = [columnsOf('spec1'), columnsOf('spec2')]
  // A sum of zero leaves the cell blank, so a combination that isn't ordered doesn't look like a
  // quantity.
  const of = (isMeant: (line: Line) => boolean) => {
    const num = sum(lines.filter(isMeant).map(line => line.num))
    return num ? String(num) : ''
  }
  return {
    title,
    texts: 1,
    head: ['颜色', ...sizes.map(size => size.name), '合计'],
    rows: colors.map(color => [
      color.name,
      ...sizes.map(size => of(line => line.spec1Id === color.id && line.spec2Id === size.id)),
      of(line => line.spec1Id === color.id),
    ]),
    total: [sumName, ...sizes.map(size => of(line => line.spec2Id === size.id)), of(() => true)],
  }
}

/** A bill of outsourced work as the factory or worker gets it. */
function workSheet(
  books: Books,
  title: string,
  {mainBean: bill, details}: Row,
  tables: (style: StyleInfo) => Table[],
): Sheet {
  // A missing `price` leaves its fact empty, whereas a price of 0 is shown as ¥0.
  const {billNo, qzCaption, price, deliveryDate, billTime, remark = '', producePlanId} = bill
  const {productId: styleId} = books.find('producePlan', producePlanId)
  // One style is asked for, so one is taken from the result. The cells passed along are the bill's
  // own lines.
  const [style] = styleInfos(books, [{styleId, cells: details}]) as [StyleInfo]
  return {
    kind: 'sheet',
    company: companyName(books),
    title,
    no: billNo,
    facts: [
      [qzCaption.processorTypeId, qzCaption.processVuzavadId],
      ['工序', qzCaption.processId],
      ['款号', [style.matProductCode, style.matProductName].filter(Boolean).join(' ')],
      ['生产批次', qzCaption.producePlanId],
      ['单价', price === undefined ? '' : `¥${price}`],
      ['交货日期', deliveryDate ?? ''],
      ['日期', billTime.slice(0, 10)],
      ['联系电话', bill.phone ?? ''],
      ['收货地址', bill.addressDetail ?? ''],
      ['备注', remark],
    ],
    picture: style.matProductImgIds.split(',')[0],
    tables: tables(style),
    ...(bill.flag < 0 && {isVoid: true}),
  }
}

/** A signature stands below the words for which it was given. Who may not see all of them gets today's. */
function asSigned(books: Books, id: number, sheet: Sheet): Sheet {
  const signed = books.find('processOutBill', id).signedSheet as Sheet | null
  // Without a signed copy, or for a reader who has none of the rights in `outsourcers`, the sheet
  // stays as built from today's data.
  if (!signed || !outsourcers.some(books.who.may)) return sheet
  const {company, picture, tables} = signed
  const said = new Map(signed.facts)
  // Title, number and the void mark come from today's sheet, so a bill voided after signing still
  // shows as void. Facts keep today's order and take the signed value by name; `||` falls back to
  // today's where the signed one is absent or empty.
  return {...sheet, company, picture, tables, facts: sheet.facts.map(([name, now]) => [name, said.get(name) || now])}
}

/** When the factory has signed: its signature came then. */
export const signedAt = ({db}: Books, picture: string | null | undefined): string | undefined =>
  picture ? db.get(sql`select at from file where id = ${picture}`)?.at.slice(0, 16) : undefined

export function outBillSheet(books: Books, id: number, isShared: boolean): Sheet {
  const bill = books.get('processOutBill', id)
  const {mainBean, details} = bill
  // Comes before `workSheet`, which reads phone and address from the same `mainBean`.
  if (!isShared) addAddress('processingFactory', mainBean, mainBean.processVuzavadId, books)
  const sheet = workSheet(books, '委外加工单', bill, style => [gridOf(style, details)])
  // If nothing was handed on this is 0, and spreading 0 below adds no `sums` at all.
  const handedOn = sum(details.map((line: Row) => line.handedOnNum))
  // An empty id becomes undefined, so `signedAt` makes no query and the sheet counts as unsigned.
  const picture = mainBean.proFactSignDocId || undefined
  return {
    ...asSigned(books, id, sheet),
    // Somebody else does these: he neither signs for them nor is paid for them.
    ...(handedOn && {sums: [['已转交', `${handedOn}件`]]}),
    sign: {
      title: `${mainBean.qzCaption?.processorTypeId}签名`,
      picture,
      at: signedAt(books, picture),
      isLost: !!books.find('processOutBill', id).isSignatureLost,
    },
  }
}

export function receiveBillSheet(books: Books, id: number): Sheet {
  const bill = books.get('processReceiveBill', id)
  const {mainBean, details} = bill
  // Groups arise in the order in which their first lines come, hence the sort by flag below. A
  // bill with 60 pieces of quality 1 and 3 of quality 2 gives two grids, each closed by its own
  // subtotal.
  const byQuality = Map.groupBy(details as (Line & {qualityFlag: 1 | 2 | 3})[], line => line.qualityFlag)
  // `totalSum` may be absent, and then the row for the fee is left out instead of showing zero.
  const {totalNum, totalSum} = mainBean
  const sums: Sheet['sums'] = [['总数量', `${totalNum}件`]]
  // What he is owed for it: nothing for what isn't qualified.
  if (totalSum !== undefined) sums.push(['加工费', yuan(totalSum)])
  return {
    ...workSheet(books, '委外接收单', bill, style =>
      [...byQuality]
        .sort(([a], [b]) => a - b)
        .map(([quality, lines]) => gridOf(style, lines, qualities[quality], '小计')),
    ),
    sums,
    sign: {title: '收货人签字'},
  }
}
