import {yuan} from '@/core/numberUtil'
import {planStyles} from '../figures/styleInfo'
import {qualities} from '../fixed/goods'
import type {Books} from '../store/books'
import type {Row} from '../store/db'
import {idsIn} from '../store/fields'
import {sum} from '../store/num'
import {addAddress} from './addresses'
import {companyName, type Sheet, type Table} from './document'

type Line = {spec1Id: number; spec2Id: number; num: number}

/** Quantities as a workshop reads them: a row for each colour, a column for each size. */
export function gridOf(style: Row, lines: Line[], title?: string, sumName = '合计'): Table {
  const [colors, sizes] = [idsIn(style.spec1Ids), idsIn(style.spec2Ids)]
  const [colorNames, sizeNames]: string[][] = [style.spec1Names.split(','), style.spec2Names.split(',')]
  const of = (isMeant: (line: Line) => boolean) => {
    const num = sum(lines.filter(isMeant).map(line => line.num))
    return num ? String(num) : ''
  }
  const used = colors.filter(color => lines.some(line => line.spec1Id === color))
  return {
    title,
    texts: 1,
    head: ['颜色', ...(sizeNames ?? []), '合计'],
    rows: used.map(color => [
      colorNames?.[colors.indexOf(color)] ?? '',
      ...sizes.map(size => of(line => line.spec1Id === color && line.spec2Id === size)),
      of(line => line.spec1Id === color),
    ]),
    total: [sumName, ...sizes.map(size => of(line => line.spec2Id === size)), of(() => true)],
  }
}

/** A bill of outsourced work as the factory or worker gets it. */
function workSheet(books: Books, title: string, bill: Row, tables: (style: Row) => Table[]): Sheet {
  const {billNo, qzCaption, price, deliveryDate, billTime, remark = '', producePlanId} = bill
  const style = planStyles(books, [producePlanId]).get(producePlanId) ?? {}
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
    picture: style.matProductImgIds?.split(',')[0],
    tables: tables(style),
    ...(bill.flag < 0 && {isVoid: true}),
  }
}

export function outBillSheet(books: Books, id: number, isShared: boolean): Sheet {
  const {mainBean, details} = books.get('processOutBill', id)
  if (!isShared) addAddress('processingFactory', mainBean, mainBean.processVuzavadId, books)
  return {
    ...workSheet(books, '委外加工单', mainBean, style => [gridOf(style, details)]),
    sign: {title: `${mainBean.qzCaption.processorTypeId}签名`, picture: mainBean.proFactSignDocId || undefined},
  }
}

export function receiveBillSheet(books: Books, id: number): Sheet {
  const {mainBean, details} = books.get('processReceiveBill', id)
  const byQuality = Map.groupBy(details as (Line & {qualityFlag: 1 | 2 | 3})[], line => line.qualityFlag)
  const {totalNum, totalSum} = mainBean
  const sums: Sheet['sums'] = [['总数量', `${totalNum}件`]]
  // What he is owed for it: nothing for what isn't qualified.
  if (totalSum !== undefined) sums.push(['加工费', yuan(totalSum)])
  return {
    ...workSheet(books, '委外接收单', mainBean, style =>
      [...byQuality]
        .sort(([a], [b]) => a - b)
        .map(([quality, lines]) => gridOf(style, lines, qualities[quality], '小计')),
    ),
    sums,
    sign: {title: '收货人签字'},
  }
}
