import {billTypeName} from '../fixed/billTypes'
import {type MatType, matTypes, qualified, qualities, warehouses} from '../fixed/goods'
import {anyOf, type Db, join, name, type Row, type Sql, sql} from '../store/db'
import {fromInt, inYuan} from '../store/num'
import {mostNamed, Refusal} from '../store/refusal'
import {insert} from '../store/write'
import {now} from '../time'
import {keepCounted} from './counts'
import {invoiceOf, keepInvoices, settlementOf} from './settlement'
import {refuseStockedIn} from './stockedIn'
import {type Ledger, ledgers, sumOf} from './tables'

type Goods = {
  /** Fabric: colour number. Accessories: measure, then colour. Garments: colour, then size. */
  spec1?: number | null
  spec2?: number | null
  /** 1 qualified, 2 defective, 3 scrap. */
  quality?: 1 | 2 | 3
  /** Signed, in ten-thousandths. */
  num: number
}
/** For the one side of a bill that stands in flows under a type of its own. */
type Typed = {billType?: number}

export type StockMove = Goods &
  Typed & {
    matType: MatType
    matId: number
    batchNo?: string | null
    /** The warehouse, or the processor who has the goods. */
    holder: number
  }

/** What a trader's bills come to, what of it was paid and given up; and the money in an account of the factory. */
export type Account = 'traded' | 'paid' | 'favor' | 'cash'

export type MoneyMove = Typed & {
  account: Account
  /** The trader's id, or for `cash` the account's. */
  owner: number
  /** The bill that is owed or settled by this. What is `paid` for none is paid ahead. */
  forBill?: number | null
  cents: number
}

const steps = {
  ordered: '下单',
  cut: '裁剪',
  stockedIn: '入库',
  sent: '外发',
  handedOn: '转交',
  received: '收货',
  issued: '领料',
  toppedUp: '补料',
  returned: '退料',
  delivered: '发货',
  // What `flow.ts` can't tell from the others.
  begun: '开工',
  again: '返工',
  loose: '无票外发',
  kept: '连做',
  early: '提前入库',
}
export type Step = keyof typeof steps

/** What a bill has done of an earlier one. */
export type ProgressMove = Goods &
  Typed & {
    forBill: number
    step: Step
    /** The process, the material, or the line of the order. */
    part?: number | null
    /** The processor. */
    holder?: number | null
    /** The most that all qualities together may come to. It stops only what makes them more. */
    upTo?: number
    /** What a client sends back: it is delivered below 0, and `upTo` is the least that it may come to. */
    isBack?: boolean
    /** What to do where more is meant. */
    forMore?: string
  }

export type Posting = {
  stock?: StockMove[]
  /** Only what was counted may set stock below zero. */
  isCount?: boolean
  /** It is what rounding left where goods came to be counted in another unit. */
  isConversion?: boolean
  money?: MoneyMove[]
  progress?: ProgressMove[]
}

export type Booked = {id: number; factoryId: number; type: number; time: string}
export type Name = (id: number) => string

/**
 * The only writer of the ledgers, but for `recount`. It compares what a bill has booked with what it should have booked
 * and adds the difference: so a new bill, an edited one and a void one (which should have booked nothing) are the same
 * case. A limit stops what makes things worse, never what stood there before. Answers what has changed in stock.
 */
export function post(db: Db, bill: Booked, posting: Posting, nameOf: Name): Row[] {
  const stock = (posting.stock ?? []).map(move => ({...move, quality: move.quality ?? 1}))
  let stockChanges = addDifference(db, bill, ledgers.stock, stock)
  refuseOtherGoods(db, stockChanges)
  if (!posting.isConversion) {
    stockChanges = keepOldUnits(db, bill, stockChanges, nameOf)
    if (stock.length) stockChanges = keepCounted(db, bill, stockChanges)
    refuseBatches(db, stockChanges)
  }
  if (!posting.isCount) refuseShortages(db, stockChanges, nameOf, stock.length ? 0 : bill.id)

  const money = posting.money ?? []
  const moneyChanges = addDifference(db, bill, ledgers.money, money)
  keepInvoices(db, bill, money, moneyChanges)
  for (const change of moneyChanges) {
    const isVoid = change.forBill === bill.id && !money.length
    if (change.forBill) refuseOverpaid(db, bill.id, change, isVoid, nameOf)
    else if (change.account === 'paid' && change.cents < 0) refuseUnpaid(db, bill.id, change, nameOf)
  }

  const progress = posting.progress ?? []
  const changes = addDifference(db, bill, ledgers.progress, progress)
  const goesBack = new Set(progress.filter(move => move.isBack).map(placeOf))
  for (const change of changes) if (change.num < 0 && !goesBack.has(placeOf(change))) refuseUndone(db, change, nameOf)
  refuseTooMuch(db, progress, changes, nameOf)
  refuseReturned(db, changes, nameOf)
  refuseStockedIn(db, changes, nameOf)
  return stockChanges
}

/**
 * Answers by how much each sum has changed. A bill that is moved to another time takes back what it has booked at the
 * old one.
 */
function addDifference(db: Db, bill: Booked, ledger: Ledger, moves: Row[]): Row[] {
  const {keys, amount, following = []} = ledger
  const columns = ['time', 'billType', ...Object.keys(keys)]
  const listed = join(columns.map(name), ', ')
  const booked = db.all(sql`select ${listed}, sum(${name(amount)}) ${name(amount)} from ${name(ledger.moves)}
    where billId = ${bill.id} ${following.length ? sql`and step not ${anyOf(following)}` : sql``} group by ${listed}`)
  const {id: billId, type: billType, time, factoryId} = bill
  const wanted = moves.map(move => ({...move, time, billType: move.billType ?? billType, factoryId}))
  const whole = (move: Row, sign: 1 | -1) => {
    const row: Row = {time: move.time, billType: move.billType}
    for (const [key, type] of Object.entries(keys)) row[key] = move[key] ?? (type === 'text' ? '' : 0)
    return {...row, [amount]: sign * move[amount]}
  }
  const differences = added(
    [...booked.map(move => whole(move, -1)), ...wanted.map(move => whole(move, 1))],
    columns,
    amount,
  )
  const at = now()
  for (const move of differences) insert(db, ledger.moves, {...move, billId, at})
  return added(differences, Object.keys(keys), amount)
}

/** One row for each combination of these columns; none where it comes to nothing. */
export function added(rows: Row[], columns: string[], amount: string): Row[] {
  const sums = new Map<string, Row>()
  for (const row of rows) {
    const key = JSON.stringify(columns.map(column => row[column]))
    const sum = sums.get(key)
    if (sum) sum[amount] += row[amount]
    else sums.set(key, {...row})
  }
  const changes = [...sums.values()].filter(row => row[amount])
  if (!changes.every(row => Number.isSafeInteger(row[amount]))) throw new Refusal('数值过大')
  return changes
}

const namesOf = (ids: number[], nameOf: Name) => ids.flatMap(id => (id ? nameOf(id) : [])).join(' ')

function refuseOtherGoods(db: Db, changes: Row[]) {
  const incoming = changes.filter(change => change.num > 0)
  for (const [matType, moves] of Map.groupBy(incoming, change => change.matType as MatType)) {
    const {typeId, name} = warehouses[matType]
    const other = db.get(sql`select name from inventory
      where id ${anyOf(new Set(moves.map(move => move.holder)))} and typeId <> ${typeId}`)
    if (other) throw new Refusal(`“${other.name}”不是${name}，请重新选择仓库`)
  }
}

/** Where stock is no longer kept by batch, not even a void brings a batch back: nobody would see it. */
function refuseBatches(db: Db, changes: Row[]) {
  const batch = changes.find(change => change.batchNo && change.num > 0)
  if (!batch) return
  const isKept = db.get(sql`select 1 from parameter
    where factoryId = ${batch.factoryId} and code = 'enable_fabric_batch_stock' and val = '1'`)
  if (!isKept) throw new Refusal(`面料库存已不区分批次，请先打开该参数，再处理批次${batch.batchNo}`)
}

/**
 * Eight metres that left the house would come back as eight kilograms. What a bill brought had gone by the time that the
 * unit was changed, since nothing was left then: made void, it is off that bill and changes no stock. Answers the others.
 */
function keepOldUnits(db: Db, bill: Booked, changes: Row[], nameOf: Name): Row[] {
  const materials = changes.filter(change => change.matType <= matTypes.accessories)
  if (!materials.length) return changes
  const recounted = db.all(sql`select id from
    (select id, countedSince from fabric union all select id, countedSince from accessories)
    where id ${anyOf(new Set(materials.map(change => change.matId)))} and countedSince > ${bill.id}`)
  const old = materials.filter(change => recounted.some(({id}) => id === change.matId))
  const back = old.find(change => change.num > 0)
  if (back)
    throw new Refusal(
      `“${nameOf(back.matId)}”的库存单位已改，这张单据按原来的单位计数，不能作废或修改数量。请用出入库或库存调整更正`,
    )
  for (const change of old)
    insert(db, ledgers.stock.moves, {...change, num: -change.num, billId: change.matId, billType: 0, at: now()})
  return changes.filter(change => !old.includes(change))
}

function refuseShortages(db: Db, changes: Row[], nameOf: Name, voided: number) {
  const leaving = changes.filter(change => change.num < 0)
  const lacking = leaving.flatMap(change => {
    const left = sumOf(db, ledgers.stock, change)
    return left < 0 ? [{change, left}] : []
  })
  if (!lacking.length) return
  const named = lacking.slice(0, mostNamed).map(({change, left}) => shortageOf(db, change, left, nameOf, voided))
  const others = lacking.length - named.length
  throw new Refusal([...named, ...(others ? [`另有${others}种库存不足`] : [])].join('\n'), 'no_stock')
}

/** `voided` is a bill that takes back what it brought: somebody has passed that on since. */
function shortageOf(db: Db, change: Row, left: number, nameOf: Name, voided: number) {
  const goods = namesOf([change.matId, change.spec1, change.spec2], nameOf)
  const batch = change.batchNo && ` 批次${change.batchNo}`
  const user = voided && passedOn(db, change, voided)
  const elsewhere = user ? `，请先作废${nameOf(user)}` : change.batchNo ? '' : otherBatches(db, change)
  // Beside them there may be plenty of good ones.
  const flawed = change.quality === qualified ? '' : qualities[change.quality as keyof typeof qualities]
  return `“${nameOf(change.holder)}”的 ${goods}${batch} ${flawed}库存不足，还差${fromInt(-left, 4)}${elsewhere}`
}

/** The last other bill with which such goods left their place. */
const passedOn = (db: Db, {matId, spec1, spec2, batchNo, holder, quality}: Row, voided: number): number | undefined =>
  db.get(sql`select billId from stock_move join bill on bill.id = billId where billId <> ${voided} and matId = ${matId}
    and spec1 = ${spec1} and spec2 = ${spec2} and batchNo = ${batchNo} and holder = ${holder} and quality = ${quality}
    group by billId having sum(num) < 0 order by billId desc limit 1`)?.billId

/** Whoever hasn't heard yet that fabric is kept by batch sees enough of it, and asks for what has none. */
function otherBatches(db: Db, {factoryId, matId, spec1, spec2, holder, quality}: Row) {
  const names = db.get(sql`select group_concat(batchNo, '、') names from stock where factoryId = ${factoryId}
    and matId = ${matId} and spec1 = ${spec1} and spec2 = ${spec2} and holder = ${holder} and quality = ${quality}
    and batchNo <> '' and num > 0`)?.names
  return names ? `。批次${names}里还有，请重新选择批次` : ''
}

/**
 * What was paid keeps the bill's sign, and no more is given up than it comes to, or than was paid too much for a return. It
 * may come to less than was paid since a price was put right or a piece will never come: the rest is then owed back. Of a
 * void bill nothing stays paid, nor of one that is another's now.
 */
function refuseOverpaid(db: Db, billId: number, {owner, forBill, account, cents}: Row, isVoid: boolean, nameOf: Name) {
  const {traded, paid, favor} = settlementOf(db, forBill, owner)
  const sign = traded < 0 ? -1 : 1
  const settled = sql`owner = ${owner} and forBill = ${forBill} and account <> 'traded'`
  if (account !== 'traded' && sign * cents < 0 && leastLeft(db, billId, cents, settled, sign) < 0) {
    const user = lastUser(db, billId, settled, sql`* ${sign} < 0`, nameOf)
    throw new Refusal(`${nameOf(forBill)} 多结算的钱后来已抵扣或退回${user && `，请先作废${user}`}`, 'overpaid')
  }
  const isTurned = account === 'traded' && traded < 0 !== traded - cents < 0
  const hasStayed = !isVoid && !isTurned && invoiceOf(db, forBill)?.owner === owner && sign * paid >= 0
  if (hasStayed && favor <= Math.max(traded < 0 ? traded - paid : traded, 0)) return
  const last = lastUser(db, billId, settled, sql`<> 0`, nameOf)
  if (!last && !paid && !favor) return
  const tooMuch = hasStayed ? `优惠${inYuan(favor)}` : `已结算${inYuan(paid + favor)}`
  const sums = `${tooMuch}，账单金额是${inYuan(traded)}`
  throw new Refusal(`${nameOf(forBill)} ${sums}${last && `，请先作废${last}`}`, 'overpaid')
}

/**
 * What was paid, for a bill or ahead, at its lowest, after `cents` of it that a bill had booked were taken back. What came by
 * a payment that also took some elsewhere is there for later ones only: two would each wait for the other to be made void.
 * So the last one never waits. What was simply paid is there for all.
 */
function leastLeft(db: Db, billId: number, cents: number, settled: Sql, sign = 1): number {
  const paid = sql`from money_move where ${settled} and account = 'paid'`
  const isNew = db.get(sql`select sum(cents) own ${paid} and billId = ${billId}`)?.own === cents
  if (isNew) return 0
  const takes = sql`exists (select 1 from money_move other left join invoice on invoice.id = other.forBill
    where other.billId = money_move.billId and other.account in ('paid', 'favor')
      and other.forBill <> money_move.forBill and iif(traded < 0, -other.cents, other.cents) < 0)`
  return db.get(sql`select min(num) least from (select ${sign} * sum(sum(cents)) over
    (order by iif(${sign} * sum(cents) > 0 and not ${takes}, 0, billId)) num ${paid} group by billId)`)?.least
}

/** The last other bill that has used this money: whoever is stopped by it has to make it void first. */
function lastUser(db: Db, billId: number, moves: Sql, used: Sql, nameOf: Name) {
  const user = db.get(sql`select billId, type from money_move join bill on bill.id = billId
    where ${moves} and billId <> ${billId} group by billId having sum(cents) ${used} order by billId desc limit 1`)
  return user ? `${billTypeName(user.type)}${nameOf(user.billId)}` : ''
}

function refuseUnpaid(db: Db, billId: number, change: Row, nameOf: Name) {
  const deposit = sql`owner = ${change.owner} and forBill = 0 and account = 'paid'`
  const ahead = Math.min(sumOf(db, ledgers.money, change), leastLeft(db, billId, change.cents, deposit))
  if (ahead >= 0) return
  const last = lastUser(db, billId, deposit, sql`< 0`, nameOf)
  const first = last && `：已用于${last}，请先作废它`
  throw new Refusal(`“${nameOf(change.owner)}”的预付金额不足，还差${inYuan(-ahead)}${first}`, 'no_advance')
}

/** "SC2701010001 黑色 M": what was done, and of which bill. */
const doneOf = ({forBill, part, holder, spec1, spec2}: Row, nameOf: Name) =>
  namesOf([forBill, part, holder, spec1, spec2], nameOf)

function refuseUndone(db: Db, change: Row, nameOf: Name) {
  const step = steps[change.step as Step]
  const left = sumOf(db, ledgers.progress, change)
  if (left < 0) throw new Refusal(`${doneOf(change, nameOf)} 的${step}数量不足，还差${fromInt(-left, 4)}`, 'not_done')
  if (change.step === 'ordered') refuseBegun(db, change, left, nameOf)
}

/** What has come into stock was made: so much stays ordered. So does a colour and size of which anything was begun. */
function refuseBegun(db: Db, {forBill, spec1, spec2}: Row, left: number, nameOf: Name) {
  const cell = doneOf({forBill, spec1, spec2}, nameOf)
  const stockedIn = doneSoFar(db, {forBill, spec1, spec2, step: 'stockedIn'})
  if (stockedIn > left) throw new Refusal(`${cell} 已入库${fromInt(stockedIn, 4)}，下单数量不能更少`, 'done')
  const begun = left
    ? undefined
    : db.get<{step: Step; num: number}>(sql`
        select iif(step = 'cut', 'cut', 'sent') step, sum(iif(step = 'handedOn', -num, num)) num from progress
        where forBill = ${forBill} and step in ('cut', 'sent', 'handedOn') and spec1 = ${spec1} and spec2 = ${spec2}
        group by 1 having sum(iif(step = 'handedOn', -num, num)) > 0`)
  if (begun) throw new Refusal(`${cell} 已${steps[begun.step]}${fromInt(begun.num, 4)}，只能改少，不能去掉`, 'done')
}

/** What a factory gives back for a plan is at most what it was given for that: the rest is another's. */
function refuseReturned(db: Db, changes: Row[], nameOf: Name) {
  for (const change of changes) {
    const isLess = change.step === 'returned' ? change.num > 0 : isGiven(change) && change.num < 0
    if (!isLess) continue
    const {forBill, part, spec1, spec2, holder} = change
    const {given, back}: Row = db.get(sql`select sum(iif(step = 'returned', 0, num)) given,
        sum(iif(step = 'returned', num, 0)) back from progress
      where forBill = ${forBill} and step in ('issued', 'toppedUp', 'returned') and part = ${part}
        and spec1 = ${spec1} and spec2 = ${spec2} and holder = ${holder}`) as Row
    if (back <= given) continue
    const goods = namesOf([part, spec1, spec2], nameOf)
    const taken = `${namesOf([forBill, holder], nameOf)} 共领“${goods}”${fromInt(given, 4)}`
    throw new Refusal(`${taken}，退料不能有${fromInt(back, 4)}`, 'too_much')
  }
}

const isGiven = ({step}: Row) => step === 'issued' || step === 'toppedUp'

/** All qualities together. */
const doneSoFar = (db: Db, {forBill, step, part, spec1, spec2, holder}: Row): number =>
  db.get(sql`select ifnull(sum(num), 0) num from progress where forBill = ${forBill} and step = ${step}
    and part = ${part ?? 0} and spec1 = ${spec1 ?? 0} and spec2 = ${spec2 ?? 0} and holder = ${holder ?? 0}`)?.num

/** In all qualities. */
const placeOf = ({forBill, step, part, spec1, spec2, holder}: Row) =>
  [forBill, step, part ?? 0, spec1 ?? 0, spec2 ?? 0, holder ?? 0].join()

function refuseTooMuch(db: Db, moves: ProgressMove[], changes: Row[], nameOf: Name) {
  const grown = new Map<string, number>()
  for (const change of changes) grown.set(placeOf(change), (grown.get(placeOf(change)) ?? 0) + change.num)
  for (const move of moves) {
    if (move.upTo === undefined) continue
    const sign = move.isBack ? -1 : 1
    if (sign * (grown.get(placeOf(move)) ?? 0) <= 0) continue
    const over = sign * (doneSoFar(db, move) - move.upTo)
    if (over <= 0) continue
    const refused = `${doneOf(move, nameOf)} 的${steps[move.step]}数量多了${fromInt(over, 4)}`
    throw new Refusal(move.forMore ? `${refused}，${move.forMore}` : refused, 'too_much')
  }
}
