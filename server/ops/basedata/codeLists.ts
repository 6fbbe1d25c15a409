/*
 * Builds the code lists that the app's filters offer, each under the name of its domain. Some come
 * ready from field names and fixed states. The bill type lists are computed: `movesOf` gathers the
 * bills that the kinds name as moves of some goods, `payablesOf` picks from `owedTo`. All of it is
 * worked out once, when the module loads, and `codeLists` turns each list into pairs of code and
 * name.
 */
import {ServerBillType as Bill, type PayableBillType} from '@/core/enums'
import {billTypeName} from '../../fixed/billTypes'
import type {MatType} from '../../fixed/goods'
import {states} from '../../fixed/states'
import * as kinds from '../../kinds'
import {inventory} from '../../kinds/partner/inventory'
import {provider} from '../../kinds/partner/provider'
import type {Kind} from '../../store/kind'

type Names = Record<number, string>

/** Who is owed for each. */
const owedTo: Record<PayableBillType, 'fabric' | 'accessories' | 'garments' | 'work' | 'anything'> = {
  [Bill.BILL_TYPE_FABRIC_PUR_BILL]: 'fabric',
  [Bill.BILL_TYPE_FABRIC_PUR_BILL_RETURN]: 'fabric',
  [Bill.BILL_TYPE_ACCESSORIES_PUR_BILL]: 'accessories',
  [Bill.BILL_TYPE_ACCESSORIES_PUR_BILL_RETURN]: 'accessories',
  [Bill.BILL_TYPE_MAT_PRODUCT_PUR_BILL]: 'garments',
  [Bill.BILL_TYPE_PROCESS_RECEIVE_BILL]: 'work',
  [Bill.BILL_TYPE_FIN_TRADER_BALANCE_ADJUST_BILL]: 'anything',
}

/**
 * A type given twice stands once, as it is a key here. Whole-number keys come out in ascending
 * order, whatever the order of the arguments.
 */
const named = (...types: Bill[]): Names => Object.fromEntries(types.map(type => [type, billTypeName(type)]))
/**
 * A kind without moves, or without any for these goods, adds nothing.
 */
const movesOf = (...goods: MatType[]) =>
  named(...Object.values<Kind>(kinds).flatMap(({moves}) => goods.flatMap(matType => moves?.[matType] ?? [])))
/**
 * For 'fabric' this gives three types: the purchase bill, its return and the balance adjustment.
 * Object keys are text, hence `Number`.
 */
const payablesOf = (delivered: (typeof owedTo)[PayableBillType]) =>
  named(
    ...Object.entries(owedTo)
      .filter(([, what]) => what === delivered || what === 'anything')
      .map(([type]) => Number(type)),
  )

const lists = {
  // Added up: 3 is both.
  domainMatTypeBit: {1: '面料', 2: '辅料'},
  domainInventoryType: inventory.fields.typeId.names,
  domainProviderType: provider.fields.typeId.names,
  domainReceiptFlag: states.receiptFlag,
  domainReceiveFlag: states.receiveFlag,
  domainProduceCroppingFlag: states.croppingFlag,
  domainProducePlanFlag: states.producePlanFlag,
  domainProduceProduceFlag: states.produceFlag,
  domainInvBillType: movesOf(1, 2, 3),
  domainBillTypeForFabric: movesOf(1),
  domainBillTypeForAccessories: movesOf(2),
  domainBillTypeForMatProduct: movesOf(3),
  domainBillTypeForFinFabricProvider: payablesOf('fabric'),
  domainBillTypeForFinAccessoriesProvider: payablesOf('accessories'),
  domainBillTypeForFinMatProductProvider: payablesOf('garments'),
  domainBillTypeForFinProcessVuzavad: payablesOf('work'),
} satisfies Record<string, Names | undefined>

/**
 * `satisfies` keeps the literal keys, so this is the exact union of domain names and not just
 * `string`.
 */
export type CodeList = keyof typeof lists

/** What the app's filters offer, by domain. */
export const codeLists = new Map(
  Object.entries<Names | undefined>(lists).map(([domain, names = {}]) => [
    domain,
    Object.entries(names).map(([code, value]) => ({code: Number(code), value})),
  ]),
)
