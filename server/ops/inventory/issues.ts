/*
 * Lists, opens, saves and voids the bills for fabric and accessories taken from stock or brought
 * back. Both materials share the 'materialIssue' records and are told apart by matType, so the
 * functions here take the material and are called once for each. On the way out, rows pass through
 * steps that add plan, style, goods and unit names; on the way in, a line's own field names are
 * turned into matId and spec1Id before the common save runs.
 */
import {titleOf} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {totalText} from '../../figures/billTotals'
import {addUnitNames} from '../../figures/goodsFacts'
import {addGoods} from '../../figures/materialFacts'
import {materialNeeds} from '../../figures/materialNeeds'
import {countedBy, proposedToTake, takenKeys} from '../../figures/proposals'
import {type Material, matTypes} from '../../fixed/goods'
import {isReturn, returned} from '../../kinds/inventory/materialIssue'
import {anyFunction, noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {type Row, sql} from '../../store/db'
import {fromInt} from '../../store/num'
import {refuseLess} from '../../store/proposed'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {addMaker, getFull, invalidate, list, save} from '../common'

const {take, back} = permissionMap.homePage.produce
const {pickingout} = permissionMap.workbench.order
const keepers = [pickingout.add, pickingout.update]

/**
 * Fetches the plans of all bills with one call and then looks each up by id. A bill whose plan
 * isn't found gets an empty number, not undefined.
 */
function addFacts<R extends Row>(bills: R[], books: Books) {
  const plans = books.referred('producePlan', bills, 'producePlanId')
  return telling(addMaker('recorderId')(bills), bill => ({
    producePlanNo: plans.get(bill.producePlanId)?.billNo ?? '',
  }))
}

/** Which style it was for, and what was issued: a keeper knows a bill by these, not by its number. */
const addNames =
  (material: Material) =>
  <R extends Row>(bills: R[], books: Books) => {
    // A bill knows only its plan, and the plan knows the style, so the style takes two steps. A
    // bill without a plan still gets its materials and total.
    const plans = books.referred('producePlan', bills, 'producePlanId')
    const styles = books.referred('style', [...plans.values()], 'productId')
    return telling(addFacts(bills, books), ({id, producePlanId}) => {
      const plan = plans.get(producePlanId)
      // The lines are named here just to collect their names and units. The Set below makes a
      // cloth issued in three colours appear once in materialNames, while all three lines count in
      // totalText.
      const lines = nameGoods(material, books.lines('materialIssue', 'details', id), books)
      return {
        styleName: titleOf(plan && styles.get(plan.productId)),
        materialNames: [...new Set(lines.map(line => line[`${material}Name`]))].join('、'),
        totalText: totalText(lines.map(({num, unitName: unit}) => ({unit, num: fromInt(num, 4)}))),
      }
    })
  }

/** Whoever sees a plan sees what was issued for it. */
const issueList = (material: Material) =>
  list('materialIssue', {
    right: anyFunction,
    others: noRows,
    // Without this condition the fabric list would also show accessories, since both are the same
    // kind of bill.
    where: () => [sql`matType = ${matTypes[material]}`],
    more: addNames(material),
  })

/** The lines name their goods as all lines of this material do; what is issued is counted in the stock unit. */
function nameGoods<R extends Row>(material: Material, lines: R[], books: Books) {
  // For fabric a line gets fabricId and colorId, for accessories just accessoriesId, as spreading
  // false adds nothing. This has to come before addGoods, which is handed these lines.
  const named = telling(lines, ({matId, spec1Id}) => ({
    [`${material}Id`]: matId,
    ...(material === 'fabric' && {colorId: spec1Id}),
  }))
  const told = addUnitNames(addGoods(material, named, books), matTypes[material], books)
  // Copies unitName to fabricUnitName or accessoriesUnitName, so it must follow addUnitNames. The
  // plain unitName is still read by addNames.
  return telling(told, ({unitName}) => ({[`${material}UnitName`]: unitName}))
}

function fullIssue(material: Material) {
  const issue = getFull('materialIssue', {
    right: anyFunction,
    more({mainBean, details}, books) {
      // A bill of the other material is refused as if it didn't exist. Without an id there is
      // nothing to compare, so the check is passed over.
      if (mainBean.id && mainBean.matType !== matTypes[material]) throw new Refusal('领料单不存在')
      return {mainBean: addFacts([mainBean], books)[0], details: nameGoods(material, details, books)}
    },
  })
  // matType stands after the spread, so the operation's own material wins over whatever was sent.
  const run = (sent: Sent, books: Books) => issue.run(new Sent({...sent.fields, matType: matTypes[material]}), books)
  return {...issue, run} satisfies typeof issue
}

/** What goes out and what comes back are saved by an operation each, since not everybody may do both. */
function saveIssue(material: Material, returns: boolean): SignedIn {
  // A new bill for a plan may also be added with the take or back right of the home page; one
  // without a plan needs one of the keepers' rights. For an update, the bill itself decides
  // between take and back, not the operation that was called.
  const ofPlan = returns ? back : take
  const saving = save('materialIssue', {
    add: header => (header.id('producePlanId') ? [ofPlan, ...keepers] : keepers),
    update: bill => [isReturn(bill) ? back : take, ...keepers],
  })
  return {
    ...saving,
    run(sent, books) {
      const header = sent.part('mainBean')
      // The return operation sets the type itself and ignores what was sent. The other one takes
      // the sent type, but refuses a return.
      const invInoutType = returns ? returned : header.int('invInoutType')
      if (!returns && invInoutType === returned) throw new Refusal('退料请用“退料入库”')
      // A line {fabricId: 7, colorId: 3, num: 5} becomes {num: 5, matId: 7, spec1Id: 3}. If matId
      // or spec1Id is already there, it wins over the other names.
      const details = sent.list('details').map(({fields: {fabricId, colorId, accessoriesId, ...line}}) => ({
        ...line,
        matId: line.matId ?? fabricId ?? accessoriesId,
        spec1Id: line.spec1Id ?? colorId,
      }))
      // Handed to refuseLess as a function, so the needs of the plan are worked out when that
      // calls it, from the plan as it is now.
      const proposed = () => {
        const plan = books.find('producePlan', header.id('producePlanId'))
        return proposedToTake(books, materialNeeds(books, material, plan, countedBy(header)))
      }
      const message = '这个生产计划的用料数量刚刚有变动，请重新打开后核对数量'
      refuseLess(header, proposed, takenKeys(invInoutType, details), message)
      // Type and material are written over the sent header, so the saved bill agrees with the
      // checks above.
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
