import fc from 'fast-check'
import {DictCodes} from '@/core/enums'
import {type Row, sql} from '../../server/store/db'
import {today} from '../../server/time'
import {purchaseData, type TestFactory} from './factory'
import {goodsKinds} from './goods'
import type {Bill, Sums} from './model'
import {ahead, received, salesKinds} from './sold'
import {workKinds} from './work'

/** The records that bills name, by their places in these lists. */
export function worldOf(factory: TestFactory) {
  const {ask, books} = factory
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [colors, sizes] = [
    [entry('601', '黑色'), entry('601', '本白')],
    [entry('605', 'S'), entry('605', 'M')],
  ]
  const processes = ['裁剪', '车缝'].map(name => books.save('process', {mainBean: {name}}).id)
  const details = processes.map(processId => ({processId}))
  const processesFlowId = books.save('processFlow', {mainBean: {name: '全流程'}, details}).id
  const product = {name: '衬衫', spec1Ids: colors.join(), spec2Ids: sizes.join(), processesFlowId}
  /** The last one has no processes. */
  const styles = [1, 2, 3].map(
    i =>
      ask('mat-product-saveFull', {
        jsonParam: {product: {...product, code: `A${i}`, ...(i === 3 && {processesFlowId: ''})}},
      }).id,
  )
  const garmentWarehouses = [1, 2].map(i => books.save('inventory', {mainBean: {name: `成品仓${i}`, typeId: 4}}).id)
  // New plans are in production at once.
  books.save('parameter', {mainBean: {code: 'produce_plan_replenish_mode', val: '1'}})
  const cells = colors.flatMap(spec1Id => sizes.map(spec2Id => ({spec1Id, spec2Id})))
  const [size, color] = [entry(DictCodes.AccessoriesSpec, '15mm'), entry(DictCodes.AccessoriesColor, '黑')]
  const trims = ['纽扣', '拉链'].map(name => {
    const accessory = {name, spec1Ids: size, spec2Ids: color}
    return {accessoriesId: books.save('accessories', {mainBean: accessory}).id, spec1Id: size, spec2Id: color}
  })
  const trimWarehouse = books.save('inventory', {mainBean: {name: '辅料仓1', typeId: 2}}).id
  const client = books.save('client', {mainBean: {name: '云裳'}}).id
  /** Two factories and a worker. */
  const processors = [
    ...['车缝厂', '印花厂'].map(name => books.save('processingFactory', {mainBean: {name, typeId: 1}}).id),
    books.save('staff', {mainBean: {name: '黄秀英', staffType: 2, processIds: processes.join()}}).id,
  ]
  const lastDeliveryOf = (orderId: number): number =>
    factory.db.get(sql`select ifnull(max(id), 0) last from progress_move where forBill = ${orderId}`)?.last
  const world = {...purchaseData(factory), client, trimWarehouse}
  // Nobody chooses them any more, and nothing that has them is stopped by that.
  for (const {id} of books.where('dict', {flag: 1})) books.setFlag('dict', id, 0)
  const made = {lastDeliveryOf, styles, cells, processes, processors}
  return {...world, ...made, garmentWarehouses, trims}
}
export type World = ReturnType<typeof worldOf>

export type Amount = [key: (string | number)[], amount: number]

export type Kind<C = any> = {
  /** What somebody may enter: small numbers, which name records of the world by their places. */
  content: fc.Arbitrary<C>
  /** Makes a new one's content fit the bills that there are, so that not all are refused. */
  near?: (content: C, bills: Bill[]) => C
  /** The same for what becomes of an old one. */
  nearOld?: (content: C, old: Bill) => C
  /** Of which kind the earlier bills are to which it refers: the numbers under these names become bills. */
  on?: Partial<Record<keyof C, string>>
  /** One of these, of which it is a part: it is made void with that. */
  partOf?: keyof C
  /** Where it is kept, if not under its own name. */
  table?: string
  save: string
  /** For edits, if that is another operation. */
  edit?: string
  /** What an edit can't change. */
  keeps?: (keyof C)[]
  /** The request. `head` belongs into its header: the id and version of an edited bill. */
  request: (content: any, world: World, head: Row) => Row
  /** Without it the bill can't be edited. */
  isEditable?: true
  remove: string
  /** What it books, worked out by hand: `stock`, `progress` and `money` with their keys in this order. */
  books: (content: any, world: World, id: number) => Amount[]
  /** Rules beside the limits on sums: whether it may be made, or be what an old one becomes, among these others. */
  fits?: (content: any, before: Sums, world: World, old?: Bill) => boolean
  /** Whether later bills rest on it although they don't name it, and keep it from being made void, or from becoming `next`. */
  isUsed?: (bill: Bill, others: Bill[], next?: any) => boolean
  /** Bills that the same save makes, by their kind and with their content. */
  makes?: (bill: Bill, factory: TestFactory, world: World) => {kind: string; id: number; content: any}[]
}
const kind = <C>(kind: Kind<C>) => kind

const num = fc.integer({min: 1, max: 99})
const cellsOf = ({cells}: World, nums: number[]) => nums.map((num, i) => ({...cells[i], num}))
const cellNums = (max: number) => fc.array(fc.nat(max), {minLength: 4, maxLength: 4}).filter(nums => nums.some(Boolean))

const tenThousandths = 10_000

/** Whether a plan has these processes: not each style has them. */
export const hasProcesses = ({content}: Bill) => content.style < 2

/** Some of what came back from the last process, or of a plan whose garments needn't come through one first. */
function ofDonePlan(content: any, bills: Bill[]): any {
  const plans = bills.filter(bill => bill.kind === 'producePlan')
  const done = bills.filter(bill => bill.kind === 'processReceiveBill' && !bill.isVoid && bill.content.process === 1)
  const receipt = done[content.plan % done.length]?.content
  if (receipt) {
    const nums = content.nums.map((num: number, i: number) => Math.min(num, receipt.nums[i]))
    const plan = plans.findIndex(({id}) => id === receipt.plan.id)
    return {...content, plan, nums: nums.some(Boolean) ? nums : content.nums}
  }
  const place = plans.findIndex(plan => !plan.isVoid && !hasProcesses(plan))
  return place < 0 || content.plan % 3 === 0 ? content : {...content, plan: place}
}

/** Fabric that comes in, or goes back to the supplier. */
const purchase = (num: fc.Arbitrary<number>, maxLength: number) =>
  kind({
    content: fc.record({
      provider: fc.nat(1),
      warehouse: fc.nat(1),
      lines: fc.array(fc.record({fabric: fc.nat(1), color: fc.nat(1), num, price: fc.nat(99)}), {
        minLength: 1,
        maxLength,
      }),
    }),
    table: 'fabricPurBill',
    save: 'fabric-pur-bill-saveBill',
    isEditable: true,
    remove: 'fabric-pur-bill-deleteBill',
    request: ({provider, warehouse, lines}, {providers, warehouses, fabrics, colors}, head) => ({
      mainBean: {providerId: providers[provider], invId: warehouses[warehouse], ...head},
      details: lines.map(({fabric, color, ...line}: Row) => ({
        fabricId: fabrics[fabric],
        colorId: colors[color],
        ...line,
      })),
    }),
    books: ({provider, warehouse, lines}, {providers, warehouses, fabrics, colors}, id) => [
      ...lines.map(
        ({fabric, color, num}: Row): Amount => [
          ['stock', fabrics[fabric] ?? 0, colors[color] ?? 0, 0, warehouses[warehouse] ?? 0, 1],
          num * tenThousandths,
        ],
      ),
      [
        ['money', 'traded', providers[provider] ?? 0, id],
        lines.reduce((sum: number, {num, price}: Row) => sum + num * price * 100, 0),
      ],
    ],
  })

/** What is given back belongs to a purchase that came to less after it was paid. */
function ofOverpaid(content: any, bills: Bill[]): any {
  if (content.yuan > 0) return content
  const sum = (nums: number[]) => nums.reduce((sum, num) => sum + num, 0)
  const paid = ({id}: Bill) =>
    sum(
      bills.map(({kind, isVoid, content}) =>
        kind === 'providerPayBill' && !isVoid && content.bill.id === id ? content.yuan : 0,
      ),
    )
  const purchases = bills.filter(({kind}) => kind === 'fabricPurBill')
  const rests = purchases.map(bill => sum(bill.content.lines.map(({num, price}: Row) => num * price)) - paid(bill))
  const place = rests.findIndex(rest => rest < 0)
  return place < 0 ? content : {bill: place, yuan: Math.max(content.yuan, rests[place] ?? 0)}
}

/** One entry for each kind of bill. */
export const kinds = {
  fabricPurBill: purchase(num, 4),
  returned: purchase(fc.integer({min: -30, max: -1}), 1),

  /** Below 0 it is given back: a bill came to less after it was paid. */
  providerPayBill: kind({
    content: fc.record({
      bill: fc.nat(),
      yuan: fc.oneof(fc.integer({min: 1, max: 9999}), fc.integer({min: -99, max: -1})),
    }),
    near: ofOverpaid,
    fits: ({bill, yuan}, before, {providers}) => {
      const [traded = 0, paid = 0] = ['traded', 'paid'].map(account =>
        before.get(['money', account, providers[bill.content.provider], bill.id].join(' ')),
      )
      return yuan > 0 || traded - paid <= yuan * 100
    },
    on: {bill: 'fabricPurBill'},
    save: 'fin-provider-pay-bill-saveFull',
    remove: 'fin-provider-pay-bill-deleteBill',
    request: ({bill, yuan}, {providers, accounts}) => ({
      mainBean: {traderId: providers[bill.content.provider], acctId: accounts[0]},
      details: [{relBillId: bill.id, relBillVer: bill.ver, payMoney: yuan}],
    }),
    books: ({bill, yuan}, {providers, accounts}) => [
      [['money', 'paid', providers[bill.content.provider] ?? 0, bill.id], yuan * 100],
      [['money', 'cash', accounts[0] ?? 0, 0], -yuan * 100],
    ],
  }),

  accessoriesPurOrder: kind({
    content: fc.record({provider: fc.nat(1), nums: fc.tuple(num, num), price: num}),
    save: 'accessories-pur-order-saveBill',
    remove: 'accessories-pur-order-deleteBill',
    request: ({provider, nums, price}, {providers, trims, trimWarehouse}) => ({
      mainBean: {providerId: providers[provider], invId: trimWarehouse},
      details: trims.map((trim, i) => ({...trim, num: nums[i], price})),
    }),
    books: () => [],
    makes: (order, {books}) => {
      const lines = books.lines('accessoriesPurOrder', 'details', order.id)
      order.content.lineOf = Object.fromEntries(lines.map(line => [line.accessoriesId, line.id]))
      return []
    },
  }),

  /** Of an order. More may come than was ordered, but only what is on it. */
  accessoriesPurBill: kind({
    content: fc.record({order: fc.nat(), nums: fc.tuple(fc.nat(30), num)}),
    on: {order: 'accessoriesPurOrder'},
    save: 'accessories-pur-bill-saveBill',
    isEditable: true,
    remove: 'accessories-pur-bill-deleteBill',
    request: ({order, nums}, {providers, trims, trimWarehouse}, head) => ({
      mainBean: {
        providerId: providers[order.content.provider],
        invId: trimWarehouse,
        relBillId: order.id,
        relBillVer: order.ver,
        ...head,
      },
      details: trims.map((trim, i) => ({...trim, originalNum: nums[i], price: order.content.price})),
    }),
    books: ({order, nums}, {providers, trims, trimWarehouse}, id) => {
      const {provider, price, lineOf} = order.content
      const came = trims.map((trim, i) => ({...trim, num: nums[i]}))
      return [
        ...came.flatMap(({accessoriesId, spec1Id, spec2Id, num}): Amount[] => [
          [['stock', accessoriesId, spec1Id, spec2Id, trimWarehouse, 1], num * tenThousandths],
          [['progress', 'received', order.id, lineOf[accessoriesId], 0, 0, 0, 0], num * tenThousandths],
        ]),
        [['money', 'traded', providers[provider] ?? 0, id], came.reduce((sum, {num}) => sum + num * price * 100, 0)],
      ]
    },
  }),

  balanceAdjust: kind({
    content: fc.record({yuan: num}),
    save: 'fin-trader-balance-adjust-save',
    remove: 'fin-trader-balance-adjust-delete',
    request: ({yuan}, {client}) => ({traderId: client, money: yuan}),
    books: ({yuan}, {client}, id) => [[['money', 'traded', client, id], yuan * 100]],
  }),

  /** Some of it may be what the client has paid ahead: his account gets that now, too. */
  clientPayBill: kind({
    content: fc.record({bill: fc.nat(), yuan: fc.integer({min: 1, max: 60}), ahead}),
    on: {bill: 'balanceAdjust'},
    save: 'fin-client-pay-bill-saveFull',
    remove: 'fin-client-pay-bill-deleteBill',
    request: ({bill, yuan, ahead}, {client, accounts}) => ({
      mainBean: {traderId: client, acctId: accounts[0]},
      details: [{relBillId: bill.id, relBillVer: bill.ver, payMoney: yuan}],
      aheadMoney: ahead,
    }),
    books: ({bill, yuan, ahead}, {client, accounts}) => received(client, accounts[0], bill.id, yuan, ahead),
  }),

  advanceReceipt: kind({
    content: fc.record({yuan: num}),
    save: 'advance-receipt-bill-saveBill',
    isEditable: true,
    remove: 'advance-receipt-bill-deleteBill',
    request: ({yuan}, {client}, head) => ({clientId: client, money: yuan, ...head}),
    books: ({yuan}, {client}) => [[['money', 'paid', client, 0], yuan * 100]],
  }),

  producePlan: kind({
    content: fc.record({style: fc.nat(2), nums: cellNums(20)}),
    save: 'produce-plan-saveFull',
    remove: 'produce-plan-delete',
    request: ({style, nums}, world) => ({
      producePlan: {productId: world.styles[style], plannedDeliveryDate: today()},
      products: cellsOf(world, nums),
    }),
    books: () => [],
    makes: (plan, {books}) => {
      const [record] = books.where('planRecord', {planId: plan.id})
      return record ? [{kind: 'planRecord', id: record.id, content: {plan, nums: plan.content.nums}}] : []
    },
  }),

  planRecord: kind({
    content: fc.record({plan: fc.nat(), nums: cellNums(20)}),
    on: {plan: 'producePlan'},
    partOf: 'plan',
    save: 'produce-plan-record-replenishPlan',
    isEditable: true,
    remove: 'produce-plan-record-delete',
    request: ({plan, nums}, world, head) => ({
      mainBean: {planId: plan.id, ...head},
      details: cellsOf(world, nums),
    }),
    books: ({plan, nums}, world) =>
      cellsOf(world, nums).map(({spec1Id = 0, spec2Id = 0, num}) => [
        ['progress', 'ordered', plan.id, 0, spec1Id, spec2Id, 0, 0],
        num * tenThousandths,
      ]),
  }),

  planStockIn: kind({
    content: fc.record({
      plan: fc.nat(),
      warehouse: fc.nat(1),
      nums: cellNums(6),
      quality: fc.integer({min: 1, max: 3}),
    }),
    near: ofDonePlan,
    on: {plan: 'producePlan'},
    save: 'trade-inv-produce-plan-saveFull',
    remove: 'trade-inv-produce-plan-deleteBill',
    request: ({plan, warehouse, nums, quality}, world) => ({
      mainBean: {producePlanId: plan.id},
      details: cellsOf(world, nums).map(line => ({
        ...line,
        producePlanId: plan.id,
        invId: world.garmentWarehouses[warehouse],
        qualityFlag: quality,
      })),
    }),
    books: ({plan, warehouse, nums, quality}, world) =>
      cellsOf(world, nums).flatMap(({spec1Id = 0, spec2Id = 0, num}): Amount[] => {
        const [style = 0, holder = 0] = [world.styles[plan.content.style], world.garmentWarehouses[warehouse]]
        return [
          [['stock', style, spec1Id, spec2Id, holder, quality], num * tenThousandths],
          [['progress', 'stockedIn', plan.id, 0, spec1Id, spec2Id, 0, quality], num * tenThousandths],
        ]
      }),
  }),
  ...workKinds,
  ...goodsKinds,
  ...salesKinds,
} satisfies Record<string, Kind<any>>

export type KindName = keyof typeof kinds

/** Of all kinds together few bills rest on each other: what belongs together is also made alone. */
export const groups: Record<string, KindName[]> = {
  'all kinds': Object.keys(kinds) as KindName[],
  'what is paid': ['fabricPurBill', 'providerPayBill', 'balanceAdjust', 'clientPayBill', 'advanceReceipt'],
  'fabric for plans': ['producePlan', 'fabricPurBill', 'returned', 'fabricIssue', 'fabricReturn'],
  'goods on their way': [...(Object.keys(goodsKinds) as KindName[]), 'producePlan', 'fabricPurBill', 'returned'],
  'material that was ordered': ['accessoriesPurOrder', 'accessoriesPurBill', 'trimIssue'],
  // What is named twice comes twice as often.
  'outsourced work': [
    'producePlan',
    'planRecord',
    ...Array(2).fill('processOutBill'),
    ...Array(3).fill('processReceiveBill'),
    ...Array(4).fill('handedOn'),
    ...Array(3).fill('factoryPayment'),
  ],
  'garments that are sold': [...(Object.keys(salesKinds) as KindName[]), 'garmentPurBill', 'advanceReceipt'],
  'cloth that is cut': ['producePlan', 'planRecord', 'cuttingRecord'],
  'garments in stock': ['producePlan', 'planStockIn', 'repairOut', 'repairIn'],
  'garments that came back': [
    'producePlan',
    ...Array(2).fill('processOutBill'),
    ...Array(4).fill('processReceiveBill'),
    ...Array(3).fill('planStockIn'),
  ],
}

/** What may not come to more than what: beside these only "nothing below 0" and "no more paid than owed" hold for all. */
export const limits: ((sums: Sums, world: World, bills: Bill[]) => Map<string, number>)[] = [
  // Stocked in, of what was ordered.
  sums => {
    const open = new Map<string, number>()
    for (const [key, sum] of sums) {
      const [ledger, step, plan, , spec1, spec2] = key.split(' ')
      if (ledger !== 'progress' || (step !== 'ordered' && step !== 'stockedIn')) continue
      const cell = [plan, spec1, spec2].join()
      open.set(cell, (open.get(cell) ?? 0) + (step === 'ordered' ? sum : -sum))
    }
    return open
  },
  // Stocked in, of what has come back from the last process.
  (sums, world, bills) => {
    const open = new Map<string, number>()
    const plans = new Set(
      bills.filter(bill => bill.kind === 'producePlan' && hasProcesses(bill)).map(({id}) => String(id)),
    )
    for (const [key, sum] of sums) {
      const [ledger, step, plan = '', part, spec1, spec2] = key.split(' ')
      const isDone = step === 'received' && Number(part) === world.processes.at(-1)
      if (ledger !== 'progress' || !plans.has(plan) || !(isDone || step === 'stockedIn')) continue
      const cell = [plan, spec1, spec2].join()
      open.set(cell, (open.get(cell) ?? 0) + (isDone ? sum : -sum))
    }
    return open
  },
  // Returned, of what somebody was given for a plan.
  sums => {
    const open = new Map<string, number>()
    for (const [key, sum] of sums) {
      const [ledger, step = '', plan, part, spec1, spec2, holder] = key.split(' ')
      if (ledger !== 'progress' || !['issued', 'toppedUp', 'returned'].includes(step)) continue
      const sku = [plan, part, spec1, spec2, holder].join()
      open.set(sku, (open.get(sku) ?? 0) + (step === 'returned' ? -sum : sum))
    }
    return open
  },
  // A cell of which anything was cut or sent out stays ordered.
  sums => {
    const [ordered, begun] = [new Set<string>(), new Set<string>()]
    for (const [key, sum] of sums) {
      const [ledger, step = '', plan, , spec1, spec2] = key.split(' ')
      if (ledger !== 'progress' || sum <= 0) continue
      if (step === 'ordered') ordered.add([plan, spec1, spec2].join())
      if (step === 'cut' || step === 'sent') begun.add([plan, spec1, spec2].join())
    }
    return new Map([...begun].map(cell => [cell, ordered.has(cell) ? 0 : -1]))
  },
]
