/*
 * Fills a database with garments in stock and a year of sales, in two rounds. The first saves one
 * style with a purchase-in and copies the style, its variants and their stock; the second saves
 * one order with its delivery and spreads the copies over those styles and the clients. The rounds
 * can't be swapped, since a sale's copy finds its style by adding multiples of 64 to the first
 * style's id. Each round makes its own counter, drops it and raises `last_id`.
 */
import type {Books} from '../server/store/books'
import {today} from '../server/time'
import {copier, countTo} from './fill'

/** Each in 20 variants, of which there are some in stock. */
const styleCount = 2500
export const saleCount = 30_000
/** More than the ids of one style, and of one order with its delivery. */
const stride = 64

/** 50,000 variants in stock, and a year of sales of ten lines each, nearly all delivered. */
export function fillSales(books: Books) {
  const {db} = books
  const make = (count: number, save: (i: number) => {id: number}) => Array.from({length: count}, (_, i) => save(i).id)
  const colors = make(4, i => books.save('dict', {mainBean: {typeId: '601', codeName: `色${i}`}}))
  const sizes = make(5, i => books.save('dict', {mainBean: {typeId: '605', codeName: `码${i}`}}))
  const cells = colors.flatMap(spec1Id => sizes.map(spec2Id => ({spec1Id, spec2Id})))
  // The store must be there already; with none of this type the id is 0.
  const store = books.where('inventory', {typeId: 4})[0]?.id ?? 0
  const tailor = books.save('provider', {mainBean: {name: '成衣厂', typeId: 3}}).id
  const clients = make(50, i => books.save('client', {mainBean: {name: `店${i}`}}))
  const specs = {spec1Ids: colors.join(), spec2Ids: sizes.join()}
  const style = books.save('style', {mainBean: {code: 'V', name: '衬衫', ...specs}}).id
  // A million of each variant, far more than the copied sales take out.
  const details = cells.map(cell => ({productId: style, ...cell, num: 1e6}))
  const bought = books.save('garmentPurBill', {mainBean: {providerId: tailor, invId: store}, details}).id

  const copyStyle = copier(db, {
    ...Object.fromEntries(['id', 'billId', 'matId'].map(it => [it, `t.${it} + i * ${stride}`])),
    code: "'V' || i",
    label: "'V' || i",
    barcode: 'null',
  })
  db.transaction(() => {
    // One less, because the entered style counts too: with it there are 2,500, at the multiples 0
    // to 2,499.
    db.exec(countTo(styleCount - 1))
    copyStyle('style', `id = ${style}`)
    copyStyle('style_skus', `billId = ${style}`, {barcode: "''"})
    // The purchase-in itself isn't copied, so the stock of all styles stays booked on that one
    // bill.
    copyStyle('stock_move', `t.billId = ${bought}`, {billId: 't.billId'})
    // Has to happen before the order is saved, whose ids might otherwise fall among those of the
    // copied styles.
    db.exec(`update last_id set id = ${style + (styleCount + 1) * stride}; drop table counter`)
  })

  const lines = cells.slice(0, 10).map(cell => ({productId: style, ...cell, num: 5, price: 80}))
  const order = books.save('salesOrder', {
    mainBean: {clientId: clients[0], plannedDeliveryDate: today()},
    details: lines,
  }).id
  // Delivery lines refer to order lines by id, so these are read back after saving. All 5 pieces
  // of each are delivered.
  const delivery = books.save('salesDeliver', {
    mainBean: {clientId: clients[0], invId: store},
    details: books
      .lines('salesOrder', 'details', order)
      .map(line => ({salesOrderDetId: line.id, salesOrderVer: 0, num: 5})),
  }).id
  // Order and delivery with ten lines each need about 22 ids, which fit into half a stride.
  const last = order + stride / 2
  const copied = (column: string) =>
    `iif(t.${column} between ${order} and ${last}, t.${column} + i * ${stride}, t.${column})`
  const other = (column: string, [first = 0, second = 0, ...more]: number[]) =>
    `iif(t.${column} = ${first}, ${first} + i % ${more.length + 2} * ${second - first}, t.${column})`
  // At 17 minutes apart, 30,000 copies reach back some 354 days.
  const moment = `datetime('now', '+8 hours', '-' || ((${saleCount} - i) * 17) || ' minutes')`
  // All lines of a copy move to the same style: copy 2,501 sells V1, as 2501 % 2500 is 1.
  const copySale = copier(db, {
    ...Object.fromEntries(['id', 'billId', 'forBill', 'part'].map(it => [it, copied(it)])),
    ...Object.fromEntries(['salesOrderId', 'salesOrderDetId'].map(it => [it, copied(it)])),
    ...Object.fromEntries(['billTime', 'createdDate', 'updatedDate', 'time', 'at'].map(it => [it, moment])),
    ...Object.fromEntries(['clientId', 'owner'].map(it => [it, other(it, clients)])),
    ...Object.fromEntries(['productId', 'matId'].map(it => [it, `t.${it} + i % ${styleCount} * ${stride}`])),
    ...Object.fromEntries(['orderTime', 'plannedDeliveryDate'].map(it => [it, `date(${moment})`])),
    billNo: `t.billNo || '-' || i`,
  })
  /** The newest are still open, and clients pay by the month. */
  const [isDelivered, isPaid] = [`i < ${saleCount - 300}`, `i < ${saleCount - 2500}`]
  db.transaction(() => {
    db.exec(countTo(saleCount))
    // Copies from 29,700 on have no delivery, and the conditions below leave out its rows in every
    // table.
    copySale('salesOrder', `id = ${order}`, {deliverFlag: `iif(${isDelivered}, 2, 0)`})
    copySale('salesOrder_details', `billId = ${order}`)
    copySale('salesDeliver', `id = ${delivery} and ${isDelivered}`)
    copySale('salesDeliver_details', `billId = ${delivery} and ${isDelivered}`)
    copySale('bill', `id = ${order} or id = ${delivery} and ${isDelivered}`)
    // Unpaid from copy 27,500 on, which is 2,500 * 17 minutes ago, or about the last 29 days.
    copySale('invoice', `id = ${order}`, {paid: `iif(${isPaid}, traded, 0)`, rest: `iif(${isPaid}, 0, traded)`})
    copySale('money_move', `t.billId = ${order}`)
    copySale('progress_move', `t.billId = ${delivery} and ${isDelivered}`)
    copySale('stock_move', `t.billId = ${delivery} and ${isDelivered}`)
    db.exec(`update last_id set id = ${last + (saleCount + 1) * stride}; drop table counter`)
  })
  // The style with the code V70, and the eighth client.
  return {style: style + 70 * stride, client: clients[7], store}
}
