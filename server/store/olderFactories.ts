import {now} from '../time'
import {type Db, sql} from './db'

/**
 * A plan once held its quantities itself, and what had come in of it stood on the stock-ins alone. Now its first
 * production record holds them, and both are booked as progress.
 */
export function carryPlansOver(db: Db) {
  if (!db.get(sql`select 1 from sqlite_master where name = 'producePlan_products'`)) return
  db.exec(`
    update planRecord set recordSeq = recordSeq + 1 where planId in (select billId from producePlan_products);
    insert into planRecord(id, factoryId, flag, ver, createdDate, createdBy, updatedDate, planId, clientId, recordSeq, totalNum)
      select last_id.id + row_number() over (order by plan.id), factoryId, iif(flag < 0, -1, 1), 1, billTime, createdBy,
        updatedDate, plan.id, clientId, 1, plannedNum
      from producePlan plan, last_id where plan.id in (select billId from producePlan_products);
    update last_id set id = max(id, (select ifnull(max(id), 0) from planRecord));
    insert into planRecord_details(id, billId, spec1Id, spec2Id, num)
      select line.id, record.id, spec1Id, spec2Id, num
      from producePlan_products line join planRecord record on planId = line.billId and recordSeq = 1;
    insert into progress_move(billId, billType, time, factoryId, forBill, step, part, spec1, spec2, holder, quality, num, at)
      select record.id, 3000, createdDate, factoryId, planId, 'ordered', 0, spec1Id, spec2Id, 0, 0, num, updatedDate
      from producePlan_products line join planRecord record on planId = line.billId and recordSeq = 1 where flag > 0;

    insert into progress_move(billId, billType, time, factoryId, forBill, step, part, spec1, spec2, holder, quality, num, at)
      select bill.id, 3300, billTime, factoryId, line.producePlanId, 'stockedIn', 0, spec1Id, spec2Id, 0, qualityFlag, num,
        updatedDate
      from planStockIn_details line join planStockIn bill on bill.id = line.billId
      where flag > 0 and not exists (select 1 from progress_move where progress_move.billId = bill.id);
    update planStockIn set purTime = ifnull(purTime, billTime), producePlanId = ifnull(producePlanId,
      (select producePlanId from planStockIn_details line where line.billId = planStockIn.id));

    update orderDemand set recordId = ifnull((select id from planRecord where planRecord.planId = orderDemand.planId
      and recordSeq = 1), 0) where planId > 0 and recordId = 0;
    drop table producePlan_products`)
}

/**
 * Fabrics were once bought in any colour number, and in one unit alone; now each comes in some, and what was bought is
 * among them. A payment now says how and whom it has paid.
 */
export function carryPurchasesOver(db: Db) {
  db.exec(`
    insert into fabric_details(id, billId, colorId)
      select last_id.id + row_number() over (order by matId, spec1), matId, spec1
      from (select distinct matId, spec1 from stock_move where matType = 1 and spec1 > 0) bought, last_id
      where not exists (select 1 from fabric_details where billId = matId and colorId = spec1);
    update last_id set id = max(id, (select ifnull(max(id), 0) from fabric_details));
    update fabric set colorIds = (select ifnull(group_concat(colorId), '') from fabric_details where billId = fabric.id);
    update fabricPurBill_details set originalNum = num where originalNum is null;
    update fabricPurBill_details set stockPrice = 0 where stockPrice is null;
    update providerPayBill set payMode = ifnull((select typeId from finAccount where id = acctId), 0),
      traderType = (select traderType from trader where id = traderId) where traderType is null`)
}

/**
 * A bill of outsourced work without a price said 0, and what had come in of awaited garments wasn't counted for their plan.
 */
export function carryWorkOver(db: Db) {
  db.exec(`
    update processOutBill set price = null where price = 0;
    insert into progress_move(billId, billType, time, factoryId, forBill, step, part, spec1, spec2, holder, quality, num, at)
      select billId, billType, time, move.factoryId, producePlanId, step, part, spec1, spec2, holder, quality, num, at
      from progress_move move join outsourceProduceBill bill on bill.id = forBill where step = 'stockedIn'`)
}

/** The first production record is for the client of its plan, and a plan is found by those of all its records. */
export function carryClientsOver(db: Db) {
  db.exec(`
    update planRecord set clientId = (select clientId from producePlan where id = planId) where recordSeq = 1;
    update producePlan set recordClientIds = ifnull((select group_concat(distinct record.clientId) from planRecord record
      where planId = producePlan.id and record.clientId > 0 and (record.flag > 0 or producePlan.flag < 0)), '')`)
}

/** What came back counted only for bills that were there before it: some stayed open though nothing was left outside. */
export function carryReceiptsOver(db: Db) {
  db.exec(`
    with sent as (
      select billId, producePlanId, processId, processVuzavadId, spec1Id, spec2Id, num,
        sum(num) over (partition by producePlanId, processId, processVuzavadId, spec1Id, spec2Id
          order by billId, line.id rows unbounded preceding) total
      from processOutBill bill join processOutBill_details line on line.billId = bill.id where flag > 0),
    used as (
      select forBill, part, holder, spec1, spec2, sum(num) num from progress where step in ('received', 'handedOn')
      group by forBill, part, holder, spec1, spec2),
    state as (
      select billId, sum(sent.num) num, sum(max(0, min(sent.num, ifnull(used.num, 0) - total + sent.num))) done
      from sent left join used on forBill = producePlanId and part = processId and holder = processVuzavadId
        and spec1 = spec1Id and spec2 = spec2Id
      group by billId)
    update processOutBill set receiptFlag = iif(done = 0, 0, iif(done < num, 1, 2)) from state where billId = id`)
}

/**
 * Only the example factory's styles had a sheet for the workshop, a file that stayed as it was. So did shared bills: now
 * their links show them as they are. Those to outsourced work were made from a word of the bill.
 */
export function carryLinksOver(db: Db) {
  db.exec(`
    update style set processSheetDocId = lower(hex(randomblob(15)));
    with named as materialized (select token was, factoryId, content ->> 'no' billNo from document), shared(id, partner) as (
      select id, clientId from salesOrder union all select id, clientId from salesDeliver
      union all select id, providerId from fabricPurOrder union all select id, providerId from accessoriesPurOrder)
    update document set content = json_object('kind', 'bill', 'bill', bill.kind, 'id', bill.id, 'partner', partner, 'was', was)
      from named join bill on bill.billNo = named.billNo and +bill.factoryId = named.factoryId join shared using (id)
      where was = token`)
  if (!db.get(sql`select 1 from pragma_table_info('processOutBill') where name = 'shareWord'`)) return
  db.run(sql`insert or ignore into document
    select shareWord, factoryId,
      json_object('kind', 'bill', 'bill', 'processOutBill', 'id', id, 'partner', processVuzavadId), ${now()}
    from processOutBill where shareWord <> '' and billTime > ${now(-90)}`)
}

/**
 * The lines of a bill of outsourced work didn't say what of them had come back or was handed on. Both went to the oldest
 * that was still open, as they happened: where the pieces of a line lie in the row of all that were sent, and those of a
 * receipt or hand-on in the row of all that left him, what both cover went to that line.
 */
export function carryHandOnsOver(db: Db) {
  db.exec(`
    create temp table sentLine as
      select line.id, producePlanId || '_' || processId || '_' || processVuzavadId || '_' || spec1Id || '_' || spec2Id place,
        num, sum(num) over (partition by producePlanId, processId, processVuzavadId, spec1Id, spec2Id
          order by billId, line.id rows unbounded preceding) upTo
      from processOutBill bill join processOutBill_details line on billId = bill.id where flag > 0;
    create index temp.sentLine_place on sentLine(place);
    create temp table leftLine as
      select place, isBack, num, sum(num) over (partition by place order by billId, id rows unbounded preceding) upTo from
        (select producePlanId || '_' || processId || '_' || processVuzavadId || '_' || spec1Id || '_' || spec2Id place,
          1 isBack, num, billId, line.id
        from processReceiveBill bill join processReceiveBill_details line on billId = bill.id where flag > 0
        union all select
          producePlanId || '_' || processId || '_' || fromProcessVuzavadId || '_' || spec1Id || '_' || spec2Id, 0, num,
          billId, line.id
        from processOutBill bill join processOutBill_details line on billId = bill.id
        where flag > 0 and fromProcessVuzavadId > 0);
    update processOutBill_details set receiptNum = back, handedOnNum = onwards from
      (select sent.id, sum(iif(isBack, both, 0)) back, sum(iif(isBack, 0, both)) onwards from
        (select sent.id, isBack, min(sent.upTo, gone.upTo) - max(sent.upTo - sent.num, gone.upTo - gone.num) both
        from sentLine sent join leftLine gone on gone.place = sent.place) sent
      where both > 0 group by sent.id) used
    where used.id = processOutBill_details.id;
    drop table sentLine;
    drop table leftLine`)
}

/**
 * All processes of a style once had one set of prices: the newest of those that had begun held, and what it didn't name was
 * worth nothing. Now each process has its own by day, and the newest set has them all. What was paid stays.
 */
export function carryPricesOver(db: Db) {
  db.exec(`
    create temp table oldPrice as
    with sets as (
      select id, matProductId, ifnull(salaryRerunStartDate, '') startDate,
        min(ifnull(salaryRerunStartDate, '')) over (
          partition by matProductId order by id rows between 1 following and unbounded following) endDate,
        max(id) over (partition by matProductId) newest
      from piecePrice),
    held as (select * from sets where endDate is null or startDate < endDate),
    priced as (
      select held.newest billId, held.startDate, process.processId, place,
        ifnull((select price from piecePrice_details line
          where line.billId = held.id and line.processId = process.processId), 0) price
      from held join (select newest, processId, max(line.id) place from held
        join piecePrice_details line on line.billId = held.id group by newest, processId)
        process on process.newest = held.newest),
    changes as (
      select *, lag(price, 1, 0) over (partition by billId, processId order by startDate) before from priced)
    select row_number() over (order by billId, place, startDate) place, billId, processId, startDate, price
    from changes where price <> before;
    delete from piecePrice_details where billId in (select max(id) from piecePrice group by matProductId);
    insert into piecePrice_details(id, billId, processId, startDate, price)
      select last_id.id + place, billId, processId, nullif(startDate, ''), price from oldPrice, last_id;
    update last_id set id = id + (select count(*) from oldPrice);
    drop table oldPrice`)
}

/** A receipt knew how much of it had been paid ahead, but not for which of its bills: the first ones, as was proposed. */
export function carryAdvancesOver(db: Db) {
  db.exec(`
    with line as (
      select id, billId, max(payMoney, 0) paid, sum(payMoney) over (partition by billId) settled,
        ifnull(sum(max(payMoney, 0)) over (partition by billId order by id
          rows between unbounded preceding and 1 preceding), 0) before
      from clientPayBill_details)
    update clientPayBill_details set aheadMoney = max(0, min(line.paid, settled - totalMoney - before))
    from line join clientPayBill receipt on receipt.id = line.billId where line.id = clientPayBill_details.id`)
}
