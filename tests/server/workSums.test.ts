/*
 * Checks the figures that reports and lists give for one fixture of bills against tables written
 * out beforehand. The fixture is built once as the module loads, and the request parameters below
 * are made from its ids and from today's date. Each case handed to testShown pairs an operation
 * and its parameters with the rows expected back; at, where given, names the part of the answer
 * meant. The same bills are asked about from several sides, so the tables must agree: the 13, 6
 * and 4 delivered by spec are the 23 of plan P. A row that starts with = holds totals.
 */
import {today} from '../../server/time'
import {busyWeek} from './busyWeek'
import {month, testShown} from './shown'

/**
 * One week serves all the groups of cases, and the expected numbers are typed in, not derived from
 * it. A change to the bills in busyWeek therefore has to be carried into each table it touches.
 * Were four more of the missing pieces of P delivered, its 23 would become 27 and its 15 become
 * 11, and the totals would move from 30 to 34 and from 59 to 55.
 */
const week = busyWeek()
/**
 * Requests name records through id, and the tables use the same short names in their rows. It is
 * called without week as its receiver, so it must work without this. For id('P') the cloth table
 * shows two kinds of lack. Red needs 18.72 with 6 in stock, so 12.72 is lacking, but with 16 on
 * the way nothing is left to buy and that column stops at 0. The stock column may fall below 0, as
 * for blue: 3.12 - 43 = -39.88.
 */
const {id} = week
/**
 * Spread into requests that take a page. A page size of 0 has to bring back all the rows here, as
 * the tables list every group together with the totals: both products, 38 and 51, above their 89.
 * The request for planAndInvInStatisticByDate sends a pageNo of 0 of its own and does not use
 * this.
 */
const all = {pageNo: 1, pageSize: 0}
/**
 * Narrows a request to plan P, which is 38 pieces of T. Nothing of Q may leak into the answer: the
 * 12 pieces of U that went to G belong to Q, so requests with this show G with 4 sent out, where
 * those for the whole month show 16.
 */
const ofP = {producePlanId: id('P')}
/**
 * Missing pieces are counted spec by spec and stop at 0. R M lacks 12 - 9 = 3, R L lacks 6 - 4 =
 * 2, and B M, with 4 sent and 5 back, lacks 0. That makes the 5 shown for the plan, although 22 -
 * 18 is 4. Requests about a single factory add its id to this, as processVuzavadId or
 * processingVuzavadId depending on the operation.
 */
const sewn = {...ofP, processId: id('sewing')}
/**
 * For statistics that take two dates. The span has to cover all the bills of P, because the
 * results are the same as without dates: 38 planned and 23 stocked in, and for cloth 15 taken and
 * 1 returned at W and 5 taken at F. A start later than the day of one of these bills would drop it
 * and break that match.
 */
const lasting = {startDate: today(-30), endDate: today()}
/**
 * This relies on today() giving year, month and day joined by dashes. Number turns the month into
 * a plain number, so '03' becomes 3, and the day is left out of the destructuring. The longer name
 * keeps clear of the imported month, which the requests below call.
 */
const [year, monthOfYear] = today().split('-').map(Number)
/**
 * The salary requests take year and month as two numbers. The details, which add staffId, must
 * split the same pay as the summary: for O, 4 pieces at 0.5 make 2 and 1 piece at 3 makes 3, which
 * are the 5 pieces and 5 of salary in the summary row. With the 5.5 of N the month comes to 10.5.
 */
const paid = {year, month: monthOfYear}

/** What each report and list says of these bills, worked out by hand. */
testShown(week, {
  'what is ordered, cut and stocked in': [
    {
      asks: 'qz-fact-erp-produce-plan-findBill',
      with: {flag: 1},
      // Of T 7, 5 and 3 are missing.
      shows: `
        id plannedNum deliveryNum deliveryDiffNum
        P 38 23 15
        Q 51 7 44`,
    },
    {
      asks: 'qz-fact-erp-produce-plan-summaryByProduct',
      with: {...all, ...month('planTime')},
      shows: `
        productId plannedNum deliveryNum deliveryDiffNum
        T 38 23 15
        U 51 7 44
        = 89 30 59`,
    },
    {
      asks: 'qz-fact-erp-produce-plan-productProduceDeliveryDiffDetail',
      with: {...month('planTime'), matProductId: id('T')},
      shows: `
        spec1Id spec2Id num deliveryNum
        R M 20 13
        R L 11 6
        B M 7 4`,
    },
    {
      asks: 'qz-fact-report-produce-productProduceRanking',
      with: {...all, ...month('date')},
      shows: `
        matProductId producePlanNum qualifiedNum defectNum scrapNum
        T 38 13 6 4
        U 51 7 0 0
        = 89 20 6 4`,
    },
    {
      asks: 'qz-fact-erp-trade-inv-produce-plan-getFull',
      with: {id: id('PS')},
      at: 'mainBean',
      shows: 'totalQualifiedNum totalDefectNum totalScrapNum \n 13 6 4',
    },
    {
      asks: 'qz-fact-report-produce-produceOverview',
      with: month('date'),
      shows: 'producePlanNum qualifiedNum defectNum scrapNum \n 89 20 6 4',
    },
    {
      asks: 'qz-fact-erp-produce-plan-getFull',
      with: {id: id('P'), partBit: 2},
      at: 'products',
      shows: 'spec1Id spec2Id num deliveryNum \n R M 20 13 \n R L 11 6 \n B M 7 4',
    },
    {
      asks: 'qz-fact-report-produce-producePlanInvDiff',
      with: ofP,
      shows: 'spec1Id spec2Id num \n R M 7 \n R L 5 \n B M 3',
    },
    {
      asks: 'qz-fact-erp-trade-inv-produce-plan-getProductInvNum',
      with: {productId: id('T')},
      shows: 'spec1Id spec2Id num \n R M 5 \n R L 5 \n B M 3',
    },
    {
      asks: 'qz-fact-erp-trade-inv-produce-plan-producePlanInvDetail',
      with: ofP,
      shows: 'spec1Id spec2Id num \n R M 13 \n R L 6 \n B M 4',
    },
    {
      asks: 'qz-fact-report-trade-planAndInvInStatisticByDate',
      with: {...ofP, ...lasting, pageNo: 0},
      shows: 'planNum invInNum \n 38 23',
    },
    {
      asks: 'qz-fact-erp-produce-plan-cropping-bill-list',
      shows: `
        id totalNum croppedNum
        P 38 16
        Q 51 0`,
    },
    {
      asks: 'qz-fact-erp-produce-plan-cropping-bill-getFull',
      with: {id: id('P')},
      // Of B M a factory has cut and sewn 5. Of R L the last one went out with two that are to be mended.
      shows: `
        spec1Id spec2Id num croppedNum diffNum
        R M 20 12 8
        R L 11 4 7
        B M 7 0 2`,
    },
  ],

  'what is sent out and comes back': [
    {
      asks: 'qz-fact-report-trade-processOutReceiveStatics',
      with: month('date'),
      shows: 'outSum receiveSum \n 34 27',
    },
    ...[
      'report-trade-processOutReceiveStaticsByVuzavad date',
      'erp-process-out-bill-processOutReceiveDiffByVuzavad billTime',
    ].map(text => {
      // Each text holds an operation and the name of the field its dates go under, parted by one
      // space, since one operation is asked by date and the other by billTime. The default only
      // matters for a text without a space, and both texts here have one.
      const [operation, days = ''] = text.split(' ')
      // Both operations must give the same table, so it is written once. G sent back 5 of 4 pieces
      // of T, which counts as 0 missing, and 9 of 12 of U, which counts as 3. The plain difference
      // would be 16 - 14 = 2, and in the totals 34 - 27 = 7 instead of 8.
      return {
        asks: `qz-fact-${operation}`,
        with: {...all, ...month(days)},
        // One blue one too many hides none that is missing: F lacks 3 and 1, G 3 of U.
        shows: `
            processVuzavadId outNum receiveNum diffNum
            F 15 11 4
            G 16 14 3
            O 3 2 1
            = 34 27 8`,
      }
    }),
    {
      asks: 'qz-fact-erp-process-out-bill-processOutReceiveDiffByProcess',
      with: {...all, ...month('billTime')},
      shows: 'processId outNum receiveNum diffNum \n sewing 34 27 8 \n = 34 27 8',
    },
    {
      asks: 'qz-fact-erp-process-out-bill-processOutReceiveDetailDiffByProduct',
      with: {...all, ...month('billTime')},
      shows: `
        processVuzavadId matProductId outNum receiveNum diffNum
        F T 15 11 4
        G T 4 5 0
        O T 3 2 1
        G U 12 9 3
        = - 34 27 8`,
    },
    {
      asks: 'qz-fact-erp-process-out-bill-summaryByVuzavadAndProduct',
      with: {...all, ...month('billTime')},
      shows: `
        processVuzavadId matProductId outNum receiveNum diffNum
        F T 15 11 4
        G T 4 5 0
        G U 12 9 3
        = - 31 25 7`,
    },
    {
      asks: 'qz-fact-erp-process-out-bill-vuzavadOutReceiveDetailByProduct',
      with: {...all, ...month('billTime'), processVuzavadId: id('G')},
      shows: `
        processId matProductId outNum receiveNum diffNum
        sewing T 4 5 0
        sewing U 12 9 3
        = - 16 14 3`,
    },
    {
      asks: 'qz-fact-erp-process-out-bill-summaryByProcessAndProFact',
      with: {...all, ...month('billTime')},
      shows: `
        processVuzavadId totalNum receiptNum tobeNum
        F 15 11 4
        G 16 14 3
        O 3 2 1`,
    },
    {
      asks: 'qz-fact-report-trade-processOutReceiveByProducePlan',
      with: ofP,
      shows: 'processId outSum receiveSum diffNum \n sewing 22 18 5',
    },
    ...['vuzavadOutReceiveByProducePlan', 'processAndVuzavadOutReceiveByProducePlan'].map(operation => ({
      asks: `qz-fact-report-trade-${operation}`,
      with: sewn,
      shows: `
        processingVuzavadId outSum receiveSum diffNum
        F 15 11 4
        G 4 5 0
        O 3 2 1`,
    })),
    {
      asks: 'qz-fact-report-trade-processAndVuzavadAndDateOutReceiveByProducePlan',
      with: {...ofP, ...lasting, ...all},
      shows: `
        processingVuzavadId outSum receiveSum
        F 15 11
        G 4 5
        O 3 2`,
    },
    {
      asks: 'qz-fact-erp-process-out-bill-detail-processOutDetailByPlan',
      with: sewn,
      shows: 'spec1Id spec2Id num \n R M 12 \n R L 6 \n B M 4',
    },
    {
      asks: 'qz-fact-erp-process-receive-processReceiveDetailByPlan',
      with: sewn,
      shows: 'spec1Id spec2Id num \n R M 9 \n R L 4 \n B M 5',
    },
    {
      asks: 'qz-fact-erp-process-processReceiveDiffByPlan',
      with: sewn,
      shows: 'spec1Id spec2Id num \n R M 3 \n R L 2 \n B M 0',
    },
    {
      asks: 'qz-fact-erp-process-out-bill-list',
      with: {flag: 1},
      shows: 'processVuzavadId totalNum price \n F 15 6 \n G 4 7 \n O 3 3 \n G 12 5',
    },
    {
      asks: 'qz-fact-erp-process-receive-bill-list',
      with: {flag: 1},
      shows: `
        processVuzavadId totalQualifiedNum totalDefectNum totalScrapNum
        F 8 2 1
        G 5 0 0
        O 1 1 0
        G 9 0 0`,
    },
    {
      asks: 'qz-fact-erp-process-out-bill-getFull',
      with: {id: id('FO')},
      shows: 'spec1Id spec2Id num receiptNum diffNum \n R M 12 9 3 \n R L 3 2 1',
    },
    {
      asks: 'qz-fact-erp-process-out-bill-detail-processFinishNumByPlan',
      with: {...sewn, processVuzavadId: id('F')},
      shows: 'spec1Id spec2Id num finishNum \n R M 12 9 \n R L 3 2',
    },
    {
      asks: 'qz-fact-erp-process-receive-processReceiveForVuzavadSummaryByDate',
      with: {...sewn, processingVuzavadId: id('F'), date: today()},
      shows: 'spec1Id spec2Id num \n R M 9 \n R L 2',
    },
    {
      asks: 'qz-fact-erp-outReceive-prepareForReceive',
      with: {...sewn, processingVuzavadId: id('F')},
      shows: 'spec1Id spec2Id num price \n R M 3 6 \n R L 1 6',
    },
    {
      asks: 'qz-fact-erp-outsource-produce-bill-list',
      with: {flag: 1},
      shows: 'totalNum deliveryNum \n 3 2',
    },
    {
      asks: 'qz-fact-erp-defectiveRepairBillDetail-summaryDefectiveRepairDetail',
      with: month('billTime'),
      shows: 'repairerId matProductId repairNum receiveNum diffNum \n F T 5 2 3',
    },
  ],

  'what cloth and buttons are taken and used': [
    {
      asks: 'qz-fact-erp-produce-plan-getFull',
      with: {id: id('P'), partBit: 4},
      at: 'fabrics',
      // 1.56 m each, 0.06 of it lost, for 31 red ones and 7 blue ones, of which 19 and 5 are made: 18.72 and 3.12 m are
      // still to issue, 6 and 43 in stock, and 16 of r on their way.
      shows: `
        colorId stdDosage stdAttrition takenNum invLackNum purchaseLackNum
        r 48.36 1.86 14 12.72 0
        b 10.92 0.42 5 -39.88 0`,
    },
    {
      asks: 'qz-fact-erp-produce-plan-getFull',
      with: {id: id('P'), partBit: 64},
      at: 'fabricsStatistics',
      shows: 'estimateNum sendNum replenishNum refundNum attritionNum \n 59.28 18 2 1 -',
    },
    {
      asks: 'qz-fact-report-produce-getProduceProgressDetails',
      with: {id: id('P')},
      at: 'fabricPurOrderSum',
      shows: 'totalNum receiptNum \n 15 8',
    },
    {
      asks: 'qz-fact-report-produce-getProduceProgressDetails',
      with: {id: id('P')},
      at: 'fabricTakenDistribution',
      shows: 'takenNum replenishNum refundNum \n 18 2 1',
    },
    {
      asks: 'qz-fact-report-produce-getProduceProgressDetails',
      with: {id: id('P')},
      at: 'accessoriesPurOrderSum',
      shows: 'totalNum receiptNum \n 9 4',
    },
    {
      asks: 'qz-fact-report-produce-getProduceProgressDetails',
      with: {id: id('P')},
      at: 'accessoriesTakenDistribution',
      shows: 'takenNum replenishNum refundNum \n 80 0 9',
    },
    {
      asks: 'qz-fact-report-produce-getProduceProgressDetails',
      with: {id: id('P')},
      at: 'outProcessProgress',
      shows: 'processId outNum finishNum \n sewing 22 18',
    },
    {asks: 'qz-fact-erp-fabric-taken-bill-summaryByProducePlan', with: ofP, shows: 'send refund \n 20 1'},
    {asks: 'qz-fact-erp-accessories-taken-bill-summaryByProducePlan', with: ofP, shows: 'send refund \n 80 9'},
    {
      asks: 'qz-fact-report-trade-fabricTakenDosageStatisticsGroupVuzavad',
      with: ofP,
      // The workshop W has made 13 and 6 red ones of 1.5 m.
      shows: `
        vuzavadId takenNum refundNum dosageNum
        W 15 1 28.5
        F 5 0 0`,
    },
    {
      asks: 'qz-fact-report-trade-fabricTakenDosageStatisticsGroupByProviderIdAndDate',
      with: {...ofP, ...lasting, ...all},
      shows: 'vuzavadId takenNum refundNum \n W 15 1 \n F 5 0',
    },
    {
      asks: 'qz-fact-report-trade-accessoriesTakenDosageStatisticsGroupByProviderIdAndDate',
      with: {...ofP, ...lasting, ...all},
      shows: 'vuzavadId takenNum refundNum \n F 80 9',
    },
    ...['r 13 \n b 5', 'r 2', 'r 1'].map((rows, inOutType) => ({
      asks: 'qz-fact-erp-trade-report-fabricTakenByPlan',
      with: {...ofP, inOutType},
      shows: `colorId num \n ${rows}`,
    })),
    {
      asks: 'qz-fact-erp-fabric-taken-bill-list',
      with: {flag: 1},
      shows: 'providerId totalNum \n W 13 \n W 2 \n W 1 \n F 5',
    },
    {
      asks: 'qz-fact-erp-accessories-taken-bill-list',
      with: {flag: 1},
      shows: 'providerId totalNum \n F 80 \n F 9',
    },
    {
      asks: 'qz-fact-erp-trade-report-vuzavadTakenRefundForFabricSummary',
      with: {...all, ...month('billTime')},
      shows: `
        processVuzavadId fabricId takenNum refundNum dosageNum diffNum
        W K 15 1 28.5 -14.5
        F K 5 0 0 5`,
    },
    {
      asks: 'qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttrition',
      with: {...all, ...month('billTime')},
      shows: 'producePlanId totalNum totalDosage diffRate \n P 19 28.5 -',
    },
    {
      asks: 'qz-fact-erp-fabric-taken-dosage-fabricTakenDosageAttritionForPlan',
      with: ofP,
      shows: 'processVuzavadId takenNum refundNum dosageNum \n W 14 1 28.5 \n F 5 0 0',
    },
  ],

  'what workers earn': [
    {
      asks: 'qz-fact-erp-fin-staffSalary-staffSalary',
      with: paid,
      shows: `
        staffId totalNum salary
        N 11 5.5 # 12 less a defective one, at 0.5
        O 5 5 # 4 at 0.5, 1 at 3: the other was defective
        = 16 10.5`,
    },
    {
      asks: 'qz-fact-erp-fin-staffSalary-staffSalaryDetailByDay',
      with: {...paid, staffId: id('O')},
      shows: `date num total \n ${today()} 5 5 \n = 5 5`,
    },
    {
      asks: 'qz-fact-erp-fin-staffSalary-staffSalaryDetailByProduct',
      with: {...paid, staffId: id('O')},
      shows: `
        processName price num total
        cutting 0.5 4 2
        sewing 3 1 3
        = - 5 5`,
    },
  ],

  'what home shows': [
    {
      asks: 'qz-fact-erp-inv-invRealTimeSum',
      // Metres, pieces, and good garments: 11 of T, 22 of U.
      shows: 'fabricInvNum accessoriesInvNum matProductInvNum \n 49 329 33',
    },
    {asks: 'qz-fact-erp-inv-invRealTimeSum', at: 'fabricInvNums', shows: 'num unit \n 49 m'},
    {asks: 'qz-fact-erp-inv-invRealTimeSum', at: 'accessoriesInvNums', shows: 'num unit \n 329 piece'},
    {
      asks: 'qz-fact-erp-overdue-getOverdueList',
      shows: `
        bizTypeName totalNum
        生产计划 38
        生产计划 51
        面料采购 15
        辅料采购 9
        委外加工 15
        委外加工 3
        委外加工 12
        客户订单 13
        客户订单 3`,
    },
    {asks: 'qz-fact-erp-client-order-demand-getWaitHandleSpuCount', shows: 'val \n 2'},
    {asks: 'qz-fact-erp-client-order-demand-listBySpu', shows: 'productId num \n T 17 \n U 8'},
    {
      asks: 'qz-fact-erp-client-order-demand-findProductList',
      with: {productId: id('T')},
      shows: 'clientId num \n C 13 \n D 4',
    },
  ],
})
