import {billSheet, type Layout} from '../../docs/billSheet'
import {share} from '../../docs/document'
import {accessoriesPurOrderLayout, fabricPurOrderLayout} from '../../docs/purchaseLayouts'
import {type Material, orderTable} from '../../kinds/purchase/goods'
import {finished} from '../../kinds/purchase/order'
import type {SignedIn} from '../../operation'
import {Refusal} from '../../store/refusal'

type Reading = Pick<SignedIn, 'right'>

/** Nothing more is awaited of it, whatever is still open. */
export const finishOrder = (material: Material, {right}: Reading): SignedIn => ({
  right,
  run(sent, books) {
    const {id, flag, receiptFlag} = books.find(orderTable(material), sent.id('id'))
    if (flag < 0 || receiptFlag === finished) throw new Refusal('订货单已终结或已作废，请刷新后再试')
    books.change(orderTable(material), id, {receiptFlag: finished})
  },
})

const layouts = {fabric: fabricPurOrderLayout, accessories: accessoriesPurOrderLayout as Layout<any>}

/** The supplier reads the order on a page that asks for no login. */
export const shareOrder = (material: Material, {right}: Reading): SignedIn => ({
  right,
  run(sent, books) {
    const {id, flag, providerId} = books.find(orderTable(material), sent.id('id'))
    if (flag < 0) throw new Refusal('订货单已作废，不能分享')
    return share(
      books,
      billSheet(books, orderTable(material), id, layouts[material]),
      books.find('provider', providerId).name,
    )
  },
})
