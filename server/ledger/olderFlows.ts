import {handling} from '../fixed/states'
import {type Db, sql} from '../store/db'
import {follow} from './waitingBundles'

const {back: handedIn} = handling

/** Steps of bundles say whose they are and how many pieces were begun, and wages which step they pay. */
function completeSteps(db: Db) {
  db.exec(`
    update bundleLog set begun = num - flawed, producePlanId = planId, spec1Id = color, spec2Id = size from
      (select step.id stepId, bundle.num, bundle.producePlanId planId, bundle.spec1Id color, bundle.spec2Id size, ifnull((
        select before.defectNum from bundleLog before where before.bundleId = bundle.id and before.id < step.id
          and before.did = ${handedIn} and before.flag > 0 order by before.id desc limit 1), 0) flawed
      from bundleLog step join bundle on bundle.id = step.bundleId)
    where id = stepId;
    create temp table paidStep as
      select step.id stepId, step.flag > 0 isValid, step.workerId, productId, processId, step.qualityNum num, row_number() over (
        partition by step.flag > 0, step.workerId, productId, processId, step.qualityNum order by step.id) place
      from bundleLog step join bundle on bundle.id = bundleId where did = ${handedIn};
    create index temp.paidStep_work on paidStep(workerId, productId, processId, num, isValid, place);
    update wageLine set stepId = paid.stepId from
      (select id wageId, flag > 0 isValid, workerId, productId, processId, num, row_number() over (
        partition by flag > 0, workerId, productId, processId, num order by id) place from wageLine) wage
      join paidStep paid using (workerId, productId, processId, num, isValid, place)
    where id = wageId;
    drop table paidStep;
    update bundle set shownProcessId = ifnull(currentProcessId, 0), shownFlag = produceFlag`)
}

/** Bills once stored nothing of their moment: each gets what it would have stored then. */
export function carryFlowsOver(db: Db) {
  completeSteps(db)
  followAll(db, true)
}

/** Once it wasn't told anew when something before it was taken back or put right. */
export function followAll(db: Db, isOlder = false) {
  for (const {id} of db.all(sql`select id from producePlan order by id`)) follow(db, id, {since: 0, isOlder})
}
