/*
 * Reports on fabric and accessories: what was ordered, came in and was used in a range of days,
 * into which styles it went, and how what was taken compares with what was used in production. The
 * totals and the rankings both read `movedOf`, so they count the same things. The reports on
 * attrition start from `materialUse`, whose records are either summed per plan or pass through
 * `gathered` and `described` to become rows. Sums are kept as stored while they are added and
 * compared, and `fromInt` converts them only for the answer.
 */
import {ServerBillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {inTodaysUnit} from '../../figures/bought'
import {stockUnitNames, sumsByUnit} from '../../figures/goodsFacts'
import {attritionOf, materialUse, type Use} from '../../figures/materialUse'
import {addTaken, netTaken, takings} from '../../figures/planMaterials'
import {styleInfo, styleInfos} from '../../figures/styleInfo'
import {type Material, matTypes} from '../../fixed/goods'
import {planProgress} from '../../ledger/planProgress'
import {movesIn, stepsIn, stockIns} from '../../ledger/progressRange'
import {noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {addPictures, namesOf, type picture} from '../../store/captions'
import {anyOf, join, name, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt, sum} from '../../store/num'
import {idOf, pictures, qty, report} from '../../store/report'
import type {Sent} from '../../store/sent'

const {statistics, dashboard} = permissionMap
const types = ServerBillType

/**
 * Where the two materials differ: `ordered` names the table of orders and, with `_details` added,
 * that of their lines; `bought` holds the bill types that count as having come in. `right` guards
 * the totals, `ranks` the rankings and `details` the report by style.
 */
const bills = {
  fabric: {
    ordered: 'fabricPurOrder',
    bought: [types.BILL_TYPE_FABRIC_PUR_BILL, types.BILL_TYPE_FABRIC_PUR_BILL_RETURN],
    right: statistics.fabricSum,
    ranks: statistics.fabricSum.fabrictRank,
    details: statistics.fabricSum.fabrictDetail,
  },
  accessories: {
    ordered: 'accessoriesPurOrder',
    bought: [types.BILL_TYPE_ACCESSORIES_PUR_BILL, types.BILL_TYPE_ACCESSORIES_PUR_BILL_RETURN],
    right: statistics.accessoriesSum,
    ranks: statistics.accessoriesSum.accessoriesRank,
    details: statistics.accessoriesSum.accessoriesDetail,
  },
} as const

/** Issues and returns of both materials. */
const taken = [4000, 4100, 4200, 4300]
/**
 * Issued 100, topped up 10 and returned 15 give 95. Every step but a return counts as positive, so
 * this must go together with `isTaken`, which keeps other steps out.
 */
const netOf = sql`case step when 'returned' then -num else num end`
const isTaken = sql`step in ('issued', 'toppedUp', 'returned')`

/**
 * What was ordered, came and went into production of each material. Added up before anything else of them is read: a year
 * has a million rows.
 */
function movedOf(material: Material, sent: Sent, books: Books) {
  const {ordered, bought} = bills[material]
  const {factoryId} = books.who
  const days = rangeOf(sent, 'date', sql`bill.billTime`)
  const id = name(`${material}Id`)
  // Starting from `true` keeps the SQL valid even when the request sets no limits and the list of
  // conditions is empty.
  const when = (conditions: typeof days) => conditions.reduce((all, one) => sql`${all} and ${one}`, sql`true`)
  const moved = when(rangeOf(sent, 'date', sql`time`))
  // Each of the three parts fills one column and puts 0 into the other two; the outer grouping
  // then folds them together. So a material that was only ordered, or only used, still gets its
  // row, and no sum is multiplied by the lines of another part, as a join of the three would do.
  // Orders are converted to today's unit line by line, before they are added up.
  return sql`(select matId, sum(ordered) ordered, sum(came) came, sum(used) used from (
    select ${id} matId, ${inTodaysUnit(books, material, sql`line.num`)} ordered, 0 came, 0 used
      from ${name(`${ordered}_details`)} line join ${name(ordered)} bill on bill.id = line.billId
      join ${name(material)} material on material.id = ${id}
      where bill.factoryId = ${factoryId} and bill.flag > 0 and ${when(days)}
    union all select matId, 0, num, 0 from stock_move
      where factoryId = ${factoryId} and billType ${anyOf(bought)} and ${moved}
    union all select part, 0, 0, ${netOf} from ${movesIn(books, sent, 'date', taken)} where ${isTaken}) group by matId) moved`
}

/**
 * One row for each material, with the largest orders first. A single sum other than 0 is enough to
 * stay: nothing ordered, nothing come in and 5 used is still listed. For accessories the type and
 * the purchase unit are null, so both materials answer with the same columns.
 */
const statedOf = (material: Material) => (sent: Sent, books: Books) =>
  report(books, sent, {
    columns: {
      batchingId: sql`material.id`,
      batchingCode: sql`material.code`,
      batchingName: sql`material.name`,
      batchingImgIds: pictures`material.imgIds`,
      purOrderSum: qty`sum(ordered)`,
      purInSum: qty`sum(came)`,
      takenOutSum: qty`sum(used)`,
      fabricType: material === 'fabric' ? sql`material.typeId` : sql`null`,
      purchaseFabricNumUnitId: idOf('dict')`${material === 'fabric' ? sql`material.numUnit` : sql`null`}`,
    },
    from: sql`${movedOf(material, sent, books)} join ${name(material)} material on material.id = matId`,
    // What was made void has left nothing.
    group: sql`material.id having purOrderSum <> 0 or purInSum <> 0 or takenOutSum <> 0`,
    order: sql`purOrderSum desc, material.id`,
    sum: ['purOrderSum', 'purInSum', 'takenOutSum'],
  })

/**
 * The counterpart of `noRows` for the totals: the same fields, each of them 0.
 */
const nothing = {purOrderSum: 0, purInSum: 0, takenOutSum: 0}
const stated = (material: Material) =>
  ({
    right: bills[material].ranks,
    others: noRows,
    run(sent, books) {
      const answer = statedOf(material)(sent, books)
      // Orders are read again only for the materials that are in the answer.
      return {...answer, rows: addOrders(material, answer.rows, sent, books)}
    },
  }) satisfies SignedIn

type Ordered = {unitName?: string; isOtherUnit?: boolean; purOrders?: {num: number; unit: string}[]}

/** What was ordered in one unit and what in another is no sum: each stands with its own. */
function addOrders<R extends {batchingId: number}>(
  material: Material,
  rows: (R & Ordered)[],
  sent: Sent,
  books: Books,
): (R & Ordered)[] {
  const {db, who} = books
  const {ordered} = bills[material]
  // Must choose the same bills as the first part of `movedOf`, or the list by unit would not
  // belong to the `purOrderSum` beside it.
  const when = [
    sql`bill.factoryId = ${who.factoryId} and flag > 0 and ${name(`${material}Id`)} ${anyOf(rows.map(row => row.batchingId))}`,
    ...rangeOf(sent, 'date', sql`bill.billTime`),
  ]
  // These are the numbers as they were ordered, in the unit of the order and without conversion.
  // The descending order survives the grouping below, so the unit with the largest number comes
  // first for each material.
  const sums = db.all(sql`select ${name(`${material}Id`)} matId, originalNumUnitId unit, sum(num) num
    from ${name(`${ordered}_details`)} line join ${name(ordered)} bill on bill.id = line.billId
    where ${join(when, ' and ')} group by matId, unit order by num desc`)
  // Lines without a unit are left out of the lookup and later show an empty unit name.
  const units = namesOf(
    db,
    'dict',
    sums.flatMap(({unit}) => unit ?? []),
  )
  const byMaterial = Map.groupBy(sums, ({matId}) => matId)
  const kept = stockUnitNames(books.referred(material, rows, 'batchingId'), matTypes[material], books)
  for (const row of rows) {
    // The rows of the report are changed in place. One without orders gets an empty `purOrders`
    // and isn't marked as having another unit.
    row.unitName = kept.get(row.batchingId)
    // Twelve packs beside 1200 pieces that came would look like a mistake.
    row.isOtherUnit = !!byMaterial.get(row.batchingId)?.some(({unit}) => unit && units.get(unit) !== row.unitName)
    row.purOrders = (byMaterial.get(row.batchingId) ?? []).map(({unit, num}) => ({
      num: fromInt(num, 4),
      unit: units.get(unit) ?? '',
    }))
  }
  return rows
}
const statedSum = (material: Material) =>
  ({
    right: bills[material].right,
    others: nothing,
    run(sent, books) {
      // One line for each material, from which both the overall sums and those by unit are made.
      const moved = books.db.all<Moved>(sql`select moved.* from ${movedOf(material, sent, books)}
      join ${name(material)} material on material.id = matId`)
      // Each of these two functions serves twice: over all lines for the overall figures, and over
      // the lines of one unit inside `sumsByUnit`. Orders are grouped by purchase unit and the
      // rest by the default one, so `byUnit` is two lists in a row, not merged: an entry has
      // either `purOrderSum` or the other two sums.
      const orderedOf = (lines: Moved[]) => ({purOrderSum: fromInt(sum(lines.map(({ordered}) => ordered)), 4)})
      const movedBy = (lines: Moved[]) => ({
        purInSum: fromInt(sum(lines.map(({came}) => came)), 4),
        takenOutSum: fromInt(sum(lines.map(({used}) => used)), 4),
      })
      // It is bought in one unit and kept in another.
      const byUnit = [
        ...sumsByUnit(books, material, moved, orderedOf, 'purchaseUnit').byUnit,
        ...sumsByUnit(books, material, moved, movedBy).byUnit,
      ]
      // Spreading the 0 of an empty list adds nothing, so `byUnit` is then absent altogether.
      return {...orderedOf(moved), ...movedBy(moved), ...(byUnit.length && {byUnit})}
    },
  }) satisfies SignedIn

/**
 * A row of `movedOf`. Its sums are as stored and need `fromInt` before they are shown.
 */
type Moved = {matId: number; ordered: number; came: number; used: number}

/** Into which styles a material went in the days, beside what was ordered of the plans that took it. */
const dosage = (material: Material) =>
  ({
    right: bills[material].details,
    others: noRows,
    run(sent, books) {
      const matId = books.find(material, sent.id(`${material}Id`)).id
      const moves = movesIn(books, sent, 'billTime', taken)
      // Plans that gave everything back within the days drop out: 50 issued and 50 returned leave
      // 0.
      const used = sql`(select forBill planId, sum(${netOf}) used from ${moves}
      where part = ${matId} and ${isTaken} group by forBill having used <> 0)`
      // Added up to one row per plan before the join. Otherwise a plan with three rows of progress
      // would have its used amount counted three times, 40 becoming 120. The days don't limit this
      // sum, only the choice of plans.
      const ordered = sql`(select planId, sum(ordered) ordered
      from ${planProgress(sql`in (select planId from ${used})`)} group by planId)`
      // Grouped by style, so two plans of the same style share a row, with both their ordered and
      // their used amounts added.
      return report(books, sent, {
        columns: {
          matProductCode: sql`style.code`,
          matProductName: sql`style.name`,
          matProductImgIds: pictures`style.imgIds`,
          plannedNum: qty`ifnull(sum(ordered), 0)`,
          takenOutSum: qty`sum(used)`,
        },
        // Of some plans nothing is ordered any more, and still they have taken something.
        from: sql`${used} used left join ${ordered} ordered on ordered.planId = used.planId
        join producePlan plan on plan.id = used.planId join style on style.id = productId`,
        group: sql`style.id`,
        order: sql`takenOutSum desc, style.id`,
      })
    },
  }) satisfies SignedIn

/**
 * `uses` is never empty, and all of them have this `matId` and `holder`. A `holder` of 0 stands
 * for the house itself.
 */
type Gathered = {matId: number; holder: number; uses: Use[]}
/** All colours of a material together, by whoever has taken it. */
const gathered = (uses: Use[]): Gathered[] =>
  [...Map.groupBy(uses, ({matId, holder}) => `${holder}_${matId}`).values()].flatMap(uses =>
    uses[0] ? [{matId: uses[0].matId, holder: uses[0].holder, uses}] : [],
  )

/**
 * Means something only for uses in the same unit; callers have to separate the units first.
 */
const netOfAll = (uses: Use[]) => sum(uses.map(netTaken))

const unitsIn = (books: Books, rows: {matId: number}[]) =>
  stockUnitNames(books.referred('fabric', rows, 'matId'), matTypes.fabric, books)

type FabricUse = {
  /** Who has taken it; what nobody has is used in the house. */
  processVuzavadId?: number
  processVuzavadName: string
  fabricId: number
  fabricCode?: string | null
  fabricName?: string
  fabricImgIds: string
  unitName: string
  /**
   * Issued and topped up together, before anything returned is taken off.
   */
  issuedNum: number
  refundNum: number
  /**
   * What remains after returns, except in the summary by factory, which puts `issuedNum` here.
   */
  takenNum: number
  dosageNum: number
  /**
   * Taken after returns less used, so it is negative where more was used than taken.
   */
  diffNum?: number
  diffRate?: number
  qzDocCaptions?: {fabricImgIds?: ReturnType<typeof picture>[]}
}

/** Fabrics with their pictures, and the names of who has them. */
function described(books: Books, rows: Gathered[]): FabricUse[] {
  // Fabrics, names and units are each looked up once for all rows, not row by row.
  const fabrics = books.referred('fabric', rows, 'matId')
  const names = namesOf(
    books.db,
    'processor',
    rows.map(({holder}) => holder),
  )
  const units = unitsIn(books, rows)
  return rows.map(({matId, holder, uses}) => {
    // A fabric that isn't found doesn't stop the report: its code and name stay undefined and its
    // pictures empty.
    const {code, name: fabricName, imgIds} = fabrics.get(matId) ?? {}
    const {issued, toppedUp, returned} = addTaken(uses)
    // With 100 issued, 10 topped up, 15 returned and 90 used, the row has `issuedNum` 110,
    // `refundNum` 15, `takenNum` 95, `dosageNum` 90 and `diffNum` 5. The difference is formed from
    // the stored values, before any conversion.
    const [all, used] = [netTaken({issued, toppedUp, returned}), sum(uses.map(use => use.used))]
    const row: FabricUse = {
      processVuzavadId: holder || undefined,
      processVuzavadName: names.get(holder) ?? '本厂',
      fabricId: matId,
      fabricCode: code,
      fabricName,
      fabricImgIds: imgIds ?? '',
      unitName: units.get(matId) ?? '',
      issuedNum: fromInt(issued + toppedUp, 4),
      refundNum: fromInt(returned, 4),
      takenNum: fromInt(all, 4),
      dosageNum: fromInt(used, 4),
      diffNum: fromInt(all - used, 4),
      diffRate: attritionOf(uses),
    }
    // Works on the finished row, and only where there are picture ids to describe.
    if (imgIds) addPictures(row, 'fabricImgIds', books.who)
    return row
  })
}

export const materialStatistics = {
  'qz-fact-report-trade-fabricStaticsSum': statedSum('fabric'),
  'qz-fact-report-trade-accessoriesStaticsSum': statedSum('accessories'),
  'qz-fact-report-trade-fabricStaticsDetails': stated('fabric'),
  'qz-fact-report-trade-accessoriesStaticsDetails': stated('accessories'),
  'qz-fact-erp-trade-report-fabricDosageDetail': dosage('fabric'),
  'qz-fact-erp-trade-report-accessoriesDosageDetail': dosage('accessories'),

  /** Given to each factory in the days, come back from it, and used in what it made in them. */
  'qz-fact-erp-trade-report-vuzavadTakenRefundForFabricSummary': {
    right: statistics.vuzavadStatistics,
    others: noRows,
    run(sent, books) {
      // Besides the issues and returns, the bills of production are needed here, since use is
      // worked out from what was made. A plan that made something in the days but took no fabric
      // in them must be found too.
      const all = [...taken, types.BILL_TYPE_CROPPING_BILL, types.BILL_TYPE_PROCESS_RECEIVE_BILL, ...stockIns]
      // Limits `materialUse` to the same days for moves and steps alike; without it, uses are
      // counted over the whole life of a plan, as in the two reports below.
      const part = {moves: movesIn(books, sent, 'billTime', all), steps: stepsIn(sent, 'billTime')}
      const plans = books.db.all(sql`select distinct forBill id from ${part.moves}`)
      // A filter that wasn't sent is false and then lets every fabric or factory through.
      const [fabricId, holder] = [
        sent.has('fabricId') && sent.id('fabricId'),
        sent.has('processVuzavadId') && sent.id('processVuzavadId'),
      ]
      const uses = materialUse(
        books,
        'fabric',
        plans.map(({id}) => id),
        {part},
      ).filter(use => use.holder && (!fabricId || use.matId === fabricId) && (!holder || use.holder === holder))
      // Given and come back stand side by side here, so `takenNum` becomes the amount before
      // returns: 110 and 15, not 95 and 15. `diffNum` still rests on the 95. Rows in which all
      // three amounts are 0 are dropped.
      const rows = described(books, gathered(uses))
        .map(({issuedNum, ...row}) => ({...row, takenNum: issuedNum}))
        .filter(({dosageNum, takenNum, refundNum}) => dosageNum || takenNum || refundNum)
      return {rows, total: rows.length}
    },
  },

  /** Plans of which fabric moved in the days, each with all that it ever took and used. */
  'qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttrition': {
    right: dashboard.Attrition,
    others: noRows,
    run(sent, books) {
      const moves = movesIn(books, sent, 'billTime', [4000, 4200])
      // The days only choose the plans; their amounts aren't limited by them. Grouping by step as
      // well keeps a plan that was issued 50 and returned 50 in the days, since neither step adds
      // up to 0 by itself.
      const {rows, total} = report(books, sent, {
        columns: {
          producePlanId: sql`plan.id`,
          producePlanNo: sql`plan.billNo`,
          productId: sql`productId`,
          totalNum: qty`sum(issued + toppedUp - returned)`,
        },
        from: sql`producePlan plan join ${takings(
          'fabric',
          sql`in (select forBill from ${moves}
          where ${isTaken} group by forBill, step having sum(num) <> 0)`,
        )} taken
          on taken.planId = plan.id`,
        group: sql`plan.id`,
        order: sql`totalNum desc, plan.id`,
      })
      // Worked out only for the plans in the answer.
      const uses = Map.groupBy(
        materialUse(
          books,
          'fabric',
          rows.map(row => row.producePlanId),
        ),
        use => use.planId,
      )
      // In the order of the rows, because each row picks its style by its place below.
      const infos = styleInfos(
        books,
        rows.map(row => ({styleId: row.productId})),
      )
      const units = unitsIn(books, [...uses.values()].flat())
      return {
        rows: rows.map((row, place) => {
          // Metres and kilograms add up to nothing: a bar shows what there is most of.
          const all = Map.groupBy(uses.get(row.producePlanId) ?? [], use => units.get(use.matId) ?? '')
          // A plan with 300 of fabrics in metres and 80 in kilograms shows the 300, and its use
          // and attrition also come from the fabrics in metres alone. A plan without uses falls
          // back to an empty unit and sums of 0.
          const [[unitName, own] = ['', []]] = [...all].sort(([, a], [, b]) => netOfAll(b) - netOfAll(a))
          // `totalNum` must follow the spread row, because it replaces the sum over all units by
          // which the report was ordered.
          return {
            ...row,
            ...infos[place],
            unitName,
            totalNum: fromInt(netOfAll(own), 4),
            totalDosage: fromInt(sum(own.map(use => use.used)), 4),
            diffRate: attritionOf(own),
          }
        }),
        total,
      }
    },
  },
  'qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttritionForPlan': {
    right: dashboard.Attrition,
    run(sent, books) {
      const {id, productId, billTime} = books.find('producePlan', sent.id('producePlanId'))
      const uses = materialUse(books, 'fabric', [id])
      // What lies ready for pieces that are still to be made isn't lost.
      const lost = uses.some(({isOpen}) => isOpen) ? {diffNum: undefined} : {}
      // One open use is enough to blank `diffNum` in all rows of the plan; `diffRate` stays as it
      // was worked out.
      return {
        results: described(books, gathered(uses)).map(row => ({...row, ...lost})),
        simpleProductInfo: styleInfo(books, productId),
        producePlanTime: billTime,
      }
    },
  },
} satisfies Operations
