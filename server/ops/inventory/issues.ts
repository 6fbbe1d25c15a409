import type {MaterialRow} from '@/core/material/skuLine'
import {titleOf} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {addTotals, type Totalled} from '../../figures/billTotals'
import {addUnitNames} from '../../figures/goodsFacts'
import {addGoods} from '../../figures/materialFacts'
import {materialNeeds} from '../../figures/materialNeeds'
import {countedBy, proposedToTake, takenKeys} from '../../figures/proposals'
import {type Material, matTypes} from '../../fixed/goods'
import {isReturn, returned} from '../../kinds/inventory/materialIssue'
import {anyFunction, noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {refuseLess} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {addMaker, type FullOf, getFull, invalidate, type ListOf, list, type Maker, save} from '../common'

const {take, back} = permissionMap.homePage.produce
const {pickingout} = permissionMap.workbench.order
const keepers = [pickingout.add, pickingout.update]

type Issue = {producePlanNo: string} & Maker<'recorderId'>
type Listed = Issue & Totalled & {styleName: string; materialNames: string}

function addFacts(bills: Row[], books: Books) {
  addMaker('recorderId')(bills)
  const plans = books.referred('producePlan', bills, 'producePlanId')
  for (const bill of bills) bill.producePlanNo = plans.get(bill.producePlanId)?.billNo ?? ''
}

/** Which style it was for, and what was issued: a keeper knows a bill by these, not by its number. */
const addNames = (material: Material) => (bills: Row[], books: Books) => {
  addFacts(bills, books)
  const plans = books.referred('producePlan', bills, 'producePlanId')
  const styles = books.referred('style', [...plans.values()], 'productId')
  for (const bill of bills) {
    const plan = plans.get(bill.producePlanId)
    const style = plan && styles.get(plan.productId)
    const lines: Row[] = books.lines('materialIssue', 'details', bill.id)
    nameGoods(material, lines, books)
    bill.styleName = titleOf(style)
    bill.materialNames = [...new Set(lines.map(line => line[`${material}Name`]))].join('、')
    addTotals(
      [bill],
      lines.map(({num, unitName: unit}) => ({billId: bill.id, unit, num: fromInt(num, 4)})),
    )
  }
}

/** Whoever sees a plan sees what was issued for it. */
const issueList = (material: Material) =>
  list('materialIssue', {
    right: anyFunction,
    others: noRows,
    where: () => [sql`matType = ${matTypes[material]}`],
    more: addNames(material),
  }) as ListOf<'materialIssue', Listed>

/** The lines name their goods as all lines of this material do; what is issued is counted in the stock unit. */
function nameGoods(material: Material, lines: Row[], books: Books) {
  for (const line of lines) {
    line[`${material}Id`] = line.matId
    if (material === 'fabric') line.colorId = line.spec1Id
  }
  addGoods(material, lines, books)
  addUnitNames(lines, matTypes[material], books)
  for (const line of lines) line[`${material}UnitName`] = line.unitName
}

const issue = getFull('materialIssue', {right: anyFunction})

const fullIssue = <M extends Material>(material: M) =>
  ({
    ...issue,
    run(sent: Sent, books: Books) {
      const data = books.get('materialIssue', sent.id('id'), new Sent({...sent.fields, matType: matTypes[material]}))
      if (data.mainBean.id && data.mainBean.matType !== matTypes[material]) throw new Refusal('领料单不存在')
      addFacts([data.mainBean], books)
      nameGoods(material, data.details, books)
      return data
    },
  }) as unknown as FullOf<'materialIssue', Issue, MaterialRow>

/** What goes out and what comes back are saved by an operation each, since not everybody may do both. */
function saveIssue(material: Material, returns: boolean): SignedIn {
  const ofPlan = returns ? back : take
  const saving = save('materialIssue', {
    add: header => (header.id('producePlanId') ? [ofPlan, ...keepers] : keepers),
    update: bill => [isReturn(bill) ? back : take, ...keepers],
  })
  return {
    ...saving,
    run(sent, books) {
      const header = sent.part('mainBean')
      const invInoutType = returns ? returned : header.int('invInoutType')
      if (!returns && invInoutType === returned) throw new Refusal('退料请用“退料入库”')
      const details = sent.list('details').map(({fields: {fabricId, colorId, accessoriesId, ...line}}) => ({
        ...line,
        matId: line.matId ?? fabricId ?? accessoriesId,
        spec1Id: line.spec1Id ?? colorId,
      }))
      const proposed = () => {
        const plan = books.find('producePlan', header.id('producePlanId'))
        return proposedToTake(books, materialNeeds(books, material, plan, countedBy(header)))
      }
      const message = '这个生产计划的用料数量刚刚有变动，请重新打开后核对数量'
      refuseLess(header, proposed, takenKeys(invInoutType, details), message)
      const mainBean = {...header.fields, invInoutType, matType: matTypes[material]}
      return saving.run(new Sent({...sent.fields, mainBean, details}), books)
    },
  }
}

const voidIssue = invalidate('materialIssue', pickingout.invaild)

export const issueOperations = {
  'qz-fact-erp-fabric-taken-bill-list': issueList('fabric'),
  'qz-fact-erp-fabric-taken-bill-getFull': fullIssue('fabric'),
  'qz-fact-erp-fabric-taken-bill-saveFull': saveIssue('fabric', false),
  'qz-fact-erp-fabric-taken-bill-refund-saveFull': saveIssue('fabric', true),
  'qz-fact-erp-fabric-taken-bill-deleteBill': voidIssue,
  'qz-fact-erp-fabric-taken-bill-refund-deleteBill': voidIssue,
  'qz-fact-erp-accessories-taken-bill-list': issueList('accessories'),
  'qz-fact-erp-accessories-taken-bill-getFull': fullIssue('accessories'),
  'qz-fact-erp-accessories-taken-bill-saveFull': saveIssue('accessories', false),
  'qz-fact-erp-accessories-taken-bill-refund-saveFull': saveIssue('accessories', true),
  'qz-fact-erp-accessories-taken-bill-deleteBill': voidIssue,
  'qz-fact-erp-accessories-taken-bill-refund-deleteBill': voidIssue,
} satisfies Operations
