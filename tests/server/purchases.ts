/*
 * Sets up a small factory that buys in one unit and stocks in another, and hands the tests short
 * ways to order, receive and read the results. Master data is written straight through `books`,
 * while orders and receipts go through `ask` under the name of an API call. Everything lands in
 * the one database that `testFactory` brings, so orders, stock and debts add up within a test.
 */
import {DictCodes} from '@/core/enums'
import {type Row, sql} from '../../server/store/db'
import {testFactory} from './factory'

/** Cloth K is bought by the kilogram and kept by the metre, 4 m each; buttons by the pack of 100. */
export function purchasing() {
  const factory = testFactory()
  const {ask, books, db} = factory
  // An entry that exists already is reused, so a unit keeps its one id; `more` counts only for an
  // entry that is new.
  const entry = (typeId: string, codeName: string, more = {}) => {
    const known = books.where('dict', {typeId, codeName})[0]
    return known?.id ?? books.save('dict', {mainBean: {typeId, codeName, ...more}}).id
  }
  books.save('parameter', {mainBean: {code: 'fabric_base_num_unit', val: String(entry(DictCodes.FabricUnit, '米'))}})
  for (const code of ['enable_fabric_pur_in_unit_conversion', 'enable_accessories_pur_in_unit_conversion'] as const)
    books.save('parameter', {mainBean: {code, val: '1'}})
  const [red, blue] = ['r', 'b'].map(name => entry('13002', name))
  const supplier = books.save('provider', {mainBean: {name: 'S', typeId: 1}}).id
  const cloth = books.save('fabric', {
    mainBean: {
      code: 'K',
      name: '布',
      typeId: 1,
      numUnit: entry(DictCodes.FabricUnit, '千克'),
      stockConversionRate: 4,
      price: 18,
    },
    details: [{colorId: red}, {colorId: blue}],
  }).id
  const [mm, black] = [
    entry(DictCodes.AccessoriesSpec, '15mm'),
    entry(DictCodes.AccessoriesColor, '黑', {parentCode: '1'}),
  ]
  const buttons = books.save('accessories', {
    mainBean: {
      code: 'N',
      name: '纽扣',
      numUnitIds: entry(DictCodes.AccessoriesUnit, '个'),
      purchaseNumUnitId: entry(DictCodes.AccessoriesUnit, '包'),
      stockConversionRate: 100,
      spec1Ids: mm,
      spec2Ids: black,
    },
    details: [{spec1Id: mm, spec2Id: black, price: 9}],
  }).id
  const [cloths, trims] = [1, 2].map(typeId => books.save('inventory', {mainBean: {name: `仓${typeId}`, typeId}}).id)
  const header = {providerId: supplier, invId: cloths}
  // `more` comes last, so it can replace the warehouse or the source, or turn the call into an
  // edit by naming `id` and `ver`.
  const order = (details: Row[], more: Row = {}): Row =>
    ask('fabric-pur-order-saveBill', {jsonParam: {mainBean: {...header, srcType: '0', ...more}, details}})
  const full = (id: number): Row => ask('fabric-pur-order-getFull', {id, wrapper: true})
  const line = (colorId: number | undefined, num: number | string, price: number | string = 20) => ({
    fabricId: cloth,
    colorId,
    num,
    price,
  })
  /** As the editor receives an order: its open lines, under their own ids. */
  const receive = (id: number, quantities: Record<number, Row>, more: Row = {}, beside: Row = {}): Row => {
    // The order is read anew at each call, so `relBillVer` is current unless `more` brings an old
    // one. Quantities go by colour: two lines of one colour get the same, and colours without an
    // entry are left out.
    const {mainBean, details} = full(id)
    return ask('fabric-pur-bill-saveBill', {
      jsonParam: {
        ...beside,
        mainBean: {...header, srcType: '2', relBillId: id, relBillVer: mainBean.ver, ...more},
        details: details
          .filter((line: Row) => quantities[line.colorId])
          .map((line: Row) => ({
            fabricId: line.fabricId,
            colorId: line.colorId,
            price: line.price,
            relBillDetId: line.id,
            ...quantities[line.colorId],
          })),
      },
    })
  }
  // Stored quantities are ten-thousandths: 190_000 is read as 19. Whatever isn't red counts as
  // `b`.
  const stock = () =>
    Object.fromEntries(
      db
        .all(sql`select spec1, sum(num) num from stock where matId = ${cloth} group by spec1`)
        .map(row => [row.spec1 === red ? 'r' : 'b', row.num / 10_000]),
    )
  // Colours of which nothing is awaited are dropped, so a finished order gives an empty list.
  const awaiting = () =>
    ask('inv-fabricInvSkuRealTime', {matIds: cloth, invId: cloths})
      .rows.filter((row: Row) => row.purchaseNum)
      .map((row: Row) => [row.spec1Id, row.purchaseNum])
  const owed = () => ask('fin-trader-acct-list', {traderId: supplier}).rows[0]?.tradeMoney
  return {
    ...factory,
    red,
    blue,
    supplier,
    cloth,
    buttons,
    mm,
    black,
    cloths,
    trims,
    header,
    order,
    full,
    line,
    receive,
    stock,
    awaiting,
    owed,
  }
}
