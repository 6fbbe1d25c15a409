import type {Sent} from '../../sent'
import type {Books} from '../../store/books'
import {Refusal} from '../../store/refusal'

/**
 * What a plan still lacks: an order to each fabric's supplier. With `autoWarehousing` the fabric is already there, and
 * each order is received in full at once.
 */
export function batchPurchase(sent: Sent, books: Books) {
  const trades = sent.list('trades')
  if (!trades.length) throw new Refusal('空单无法保存!')
  if (sent.is('autoTakenOut')) throw new Refusal('采购后直接领料尚未开放，请选择“采购+入库”，再到领料单领料')
  for (const trade of trades) {
    const header = trade.part('mainBean').fields
    const lines = trade.list('details')
    const order = books.save('fabricPurOrder', {
      mainBean: {...header, purTime: header.purTime ?? sent.fields.purInDate},
      details: lines.map(({fields: {fabricId, colorId, num, price}}) => ({fabricId, colorId, num, price})),
    })
    if (!sent.is('autoWarehousing')) continue

    const ordered = books.lines('fabricPurOrder', 'details', order.id)
    books.save('fabricPurBill', {
      mainBean: {
        providerId: header.providerId,
        invId: header.invId,
        partnerBillNo: trade.fields.partnerPurBillNo,
        purTime: sent.fields.purInDate,
        relBillId: order.id,
        relBillVer: order.ver,
      },
      details: lines.map(({fields: {fabricId, colorId, num, price, ...line}}, i) => ({
        fabricId,
        colorId,
        price,
        originalNum: num,
        stockConversionRate: line.stockConversionRate,
        airGap: line.airGap,
        batchNo: line.purBillBatchNo,
        relBillDetId: ordered[i]?.id,
      })),
    })
  }
}
