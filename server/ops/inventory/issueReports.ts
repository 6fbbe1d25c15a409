/*
 * Reports what fabric and accessories were issued, topped up and returned for one production plan.
 * Each report is a function of the material and is wrapped by ofPlan, which finds the plan first.
 * The totals and the usage by factory are worked out from takingsOf and materialUse, while the
 * reports by day and by line query progress_move themselves. Amounts stay whole ten-thousandths
 * while they are added up, and fromInt turns them into decimals only for the answer.
 */
import type {MaterialRow} from '@/core/material/skuLine'
import {numberUtil} from '@/core/numberUtil'
import {stockUnitNames, sumsByUnit} from '../../figures/goodsFacts'
import {addGoods} from '../../figures/materialFacts'
import {leftOf, materialUse, type Use} from '../../figures/materialUse'
import {addTaken, type Taken, takingsOf} from '../../figures/planMaterials'
import {type Material, matTypes} from '../../fixed/goods'
import {issued, toppedUp} from '../../kinds/inventory/materialIssue'
import type {Step} from '../../ledger/post'
import {anyFunction, noRows, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {anyOf, join, name, type Row, sql} from '../../store/db'
import {rangeOf} from '../../store/list'
import {fromInt, sum} from '../../store/num'
import {qty, report} from '../../store/report'
import {Sent} from '../../store/sent'
import {dateFrom} from '../../store/wire'

/** The kinds of issues as screens ask for them: issued, topped up, returned. */
const steps: Step[] = ['issued', 'toppedUp', 'returned']

const ofPlan = <Answer>(run: (books: Books, planId: number, sent: Sent) => Answer, others: unknown = noRows) =>
  ({
    right: anyFunction,
    others,
    run: (sent, books) => run(books, books.find('producePlan', sent.id('producePlanId')).id, sent),
  }) satisfies SignedIn

const summary = (material: Material) =>
  ofPlan(
    (books, planId) => {
      // Returns are shown beside what was sent, not taken off it: 120000 issued, 5000 topped up
      // and 20000 returned give send 12.5 and refund 2. sumsByUnit gets the same function, so its
      // figures are made up by the same rule.
      const sumsOf = (takings: Taken[]) => {
        const {issued, toppedUp, returned} = addTaken(takings)
        return {send: fromInt(issued + toppedUp, 4), refund: fromInt(returned, 4)}
      }
      const takings = takingsOf(books, material, [planId])
      return {...sumsOf(takings), ...sumsByUnit(books, material, takings, sumsOf)}
    },
    {send: 0, refund: 0},
  )

/** What left the warehouse for nobody in particular is used in the house. */
const house = '本厂'

/** What each factory was given for a plan, has returned, has used, and still has. */
const byFactory = (material: Material) =>
  ofPlan((books, planId) => {
    const uses = materialUse(books, material, [planId])
    const factories = books.referred('processingFactory', uses, 'holder')
    const goods = books.referred(material, uses, 'matId')
    const units = stockUnitNames(goods, matTypes[material], books)
    const left = (own: Use[]) =>
      [...Map.groupBy(own, use => use.matId)].flatMap(([matId, same]) => {
        const num = sum(same.map(leftOf))
        // What was returned doesn't lower the measure. Of 2000000 taken, 25000 left is shown, as
        // 2500000 > 2000000; 20000, exactly a hundredth, is not, and neither is a negative rest.
        const {issued, toppedUp} = addTaken(same)
        // No usage is so exact that the last hundredth of it could be fetched.
        const isThere = num * 100 > issued + toppedUp
        return isThere ? `${goods.get(matId)?.name}${numberUtil.toFixed(fromInt(num, 4), 2)}${units.get(matId)}` : []
      })
    const sumsOf = (own: Use[]) => {
      const {issued, toppedUp, returned} = addTaken(own)
      return {
        dosageNum: fromInt(sum(own.map(use => use.used)), 4),
        takenNum: fromInt(issued + toppedUp, 4),
        refundNum: fromInt(returned, 4),
      }
    }
    // Holder 0 finds no factory, so it is named as the house and lists nothing as left.
    const rows = [...Map.groupBy(uses, use => use.holder)].map(([vuzavadId, own]) => ({
      vuzavadId,
      vuzavadName: factories.get(vuzavadId)?.name ?? house,
      left: vuzavadId ? left(own) : [],
      ...sumsOf(own),
      ...sumsByUnit(books, material, own, sumsOf),
    }))
    return {rows: rows.sort((a, b) => a.vuzavadId - b.vuzavadId), total: rows.length}
  })

/**
 * Whatever isn't 'returned' counts as given, so a query with these sums must first narrow step to
 * the three kinds, as where does below. 100 issued, 20 topped up and 30 returned make given 120
 * and back 30.
 */
const [given, back] = [sql`sum(iif(step = 'returned', 0, num))`, sql`sum(iif(step = 'returned', num, 0))`]

type DayTaking = Row & {matId: number; given: number; back: number}

/** The same day by day. */
const byFactoryAndDay = (material: Material) =>
  ofPlan((books, planId, sent) => {
    // rangeOf looks for its bounds under the column's key with Gte and Lte, so the dates are
    // handed over under such names.
    const {startDate, endDate} = sent.fields
    const from = sql`progress_move move join ${name(material)} material on material.id = part`
    const where = [
      sql`forBill = ${planId} and step in ('issued', 'toppedUp', 'returned')`,
      ...rangeOf(new Sent({dayGte: startDate, dayLte: endDate}), 'day', sql`day`),
    ]
    // The having travels inside the group text and drops days on which both sums are 0. The date
    // is the day without its year: '2024-05-01' becomes '05-01'.
    const answer = report(books, sent, {
      columns: {
        vuzavadId: sql`holder`,
        vuzavadName: sql`ifnull(factory.name, ${house})`,
        day: sql`day`,
        date: sql`substr(day, 6)`,
        takenNum: qty`${given}`,
        refundNum: qty`${back}`,
      },
      from: sql`${from} left join processingFactory factory on factory.id = holder`,
      where,
      group: sql`holder, day having ${given} <> 0 or ${back} <> 0`,
      order: sql`holder, day`,
    })
    const placeOf = ({vuzavadId, day}: Row) => `${vuzavadId} ${day}`
    // The rows above have lost the material, which sumsByUnit needs to tell units apart. This
    // query shares their from and where and only groups more finely, so its parts add up to the
    // same sums; placeOf gives both sides the same key, such as '12 2024-05-01'.
    const byMaterial = Map.groupBy(
      books.db.all<DayTaking>(sql`select part matId, holder vuzavadId, day, ${given} given, ${back} back
        from ${from} where ${join(where, ' and ')} group by part, holder, day having ${given} <> 0 or ${back} <> 0`),
      placeOf,
    )
    const sumsOf = (takings: DayTaking[]) => ({
      takenNum: fromInt(sum(takings.map(({given}) => given)), 4),
      refundNum: fromInt(sum(takings.map(({back}) => back)), 4),
    })
    const rows = answer.rows.map(row => ({
      ...row,
      ...sumsByUnit(books, material, byMaterial.get(placeOf(row)) ?? [], sumsOf),
    }))
    return {...answer, rows}
  })

/** The kinds that screens ask for. */
const asked = (sent: Sent) => (sent.has('inOutTypes') ? sent.codes('inOutTypes') : [sent.int('inOutType')])

/** What of each colour and measure was issued or returned for a plan, on request to one factory and on one day. */
const lines = (material: Material, kindsOf: (sent: Sent) => number[] = asked) =>
  ofPlan((books, planId, sent) => {
    const day = sent.has('date') && dateFrom(sent.text('date'), '日期').slice(0, 10)
    // 0 is the house itself, and not all of them.
    const holder = sent.has('processingVuzavadId') && sent.id('processingVuzavadId')
    // A kind is a place in steps, so 2 asks for 'returned'. If several kinds are asked for, their
    // amounts are added into one num for each colour and measure, and what comes to 0 is left out.
    // The first spec is named colorId for fabric, spec1Id otherwise.
    const rows: Row[] = books.db.all(sql`
      select part ${name(`${material}Id`)}, spec1 ${name(material === 'fabric' ? 'colorId' : 'spec1Id')}, spec2 spec2Id, sum(num) num
      from progress_move move join ${name(material)} material on material.id = part
      where forBill = ${planId} and step ${anyOf(kindsOf(sent).map(kind => steps[kind] ?? ''))}
        ${holder === false ? sql`` : sql`and holder = ${holder}`} ${day ? sql`and day = ${day}` : sql``}
      group by part, spec1, spec2 having sum(num) <> 0 order by part, spec1, spec2`)
    // This writes into the rows themselves, and must come before qzCaption is read below.
    addGoods(material, rows, books)
    // Fabric rows have no spec1Id, so their spec1Name ends up empty and the colour comes from the
    // caption.
    const [measures, colors] = ['spec1Id', 'spec2Id'].map(spec => books.referred('dict', rows, spec))
    const units = stockUnitNames(books.referred(material, rows, `${material}Id`), matTypes[material], books)
    return {
      rows: rows.map(({num, ...row}) => ({
        ...(row as MaterialRow),
        // By this lines are put together, whatever the material.
        fabricId: row[`${material}Id`],
        colorName: row.qzCaption.colorId ?? '',
        colorHex: row.qzCaption.colorNumHex ?? '',
        spec1Name: measures?.get(row.spec1Id)?.codeName ?? '',
        spec2Name: colors?.get(row.spec2Id)?.codeName ?? '',
        unitName: units.get(row[`${material}Id`]) ?? '',
        num: fromInt(num, 4),
      })),
      total: rows.length,
    }
  })

/** Behind what was taken on a day stand its top-ups, too. */
const behindDay = (sent: Sent) => (sent.int('inOutType') === issued ? [issued, toppedUp] : asked(sent))

/**
 * Both pairs built by lines can be narrowed to a factory and a day; only the
 * vuzavadTakenBillDetail ones add top-ups when asked for what was issued.
 */
export const issueReportOperations = {
  'qz-fact-erp-fabric-taken-bill-summaryByProducePlan': summary('fabric'),
  'qz-fact-erp-accessories-taken-bill-summaryByProducePlan': summary('accessories'),
  'qz-fact-report-trade-fabricTakenDosageStatisticsGroupVuzavad': byFactory('fabric'),
  'qz-fact-report-trade-accessoriesTakenDosageStatisticsGroupVuzavad': byFactory('accessories'),
  'qz-fact-report-trade-fabricTakenDosageStatisticsGroupByProviderIdAndDate': byFactoryAndDay('fabric'),
  'qz-fact-report-trade-accessoriesTakenDosageStatisticsGroupByProviderIdAndDate': byFactoryAndDay('accessories'),
  'qz-fact-erp-trade-report-vuzavadTakenBillDetail': lines('fabric', behindDay),
  'qz-fact-erp-trade-report-accessories-vuzavadTakenBillDetail': lines('accessories', behindDay),
  'qz-fact-erp-trade-report-fabricTakenByPlan': lines('fabric'),
  'qz-fact-erp-trade-report-accessoriesTakenByPlan': lines('accessories'),
} satisfies Operations
