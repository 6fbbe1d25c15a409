/*
 * Sets up one plan through the app's operations, with the rows it rests on saved straight into the
 * books, and hands back closures that push pieces through it and read the result. Control runs in
 * a fixed order: colours, sizes, style, worker and factories first, since the plan refers to their
 * ids, then the plan is saved and made effective. The closures share the plan's id and one cell of
 * colour and size. The bundle ids that cut gives are what the taking, handing in and looking up of
 * packages work on.
 */
import type {Row} from '../../server/store/db'
import {today} from '../../server/time'
import {type TestFactory, testFactory} from './factory'

const doneByNobody = '*'
type Table = 'dict' | 'style' | 'staff' | 'process' | 'processingFactory' | 'inventory'

/**
 * A plan of one style in two sizes, and whoever works on it: `processes` are their names, with a `*` behind those that no
 * worker of the house does. All is entered and read by the operations that the app uses.
 */
export function flowPlan(processes: string[], ordered: number, factory: TestFactory = testFactory()) {
  const {ask, answer, books, sessionId} = factory
  // Adds a row at each call, whether or not a like one exists. The lists stand beside mainBean,
  // not in it, and the cast is there because the row type depends on a table that is known only at
  // the call.
  const make = (table: Table, mainBean: Row, lists: Row = {}): number =>
    books.save(table, {mainBean, ...lists} as never).id
  /** What another plan of the same factory may have made already. */
  const the = (table: Table, mainBean: Row): number =>
    books.where(table, mainBean as never)[0]?.id ??
    make(table, {...mainBean, ...(table === 'processingFactory' && {typeId: 1})})
  // The order is kept, so names, ids and processes share one index; both idOf and the filter for
  // the worker rely on that.
  const names = processes.map(name => name.replace(doneByNobody, ''))
  const ids = names.map(name => the('process', {name}))
  // An unknown or left out name gives 0 instead of failing, because indexOf answers -1 and no id
  // stands there. Names are given here without the star.
  const idOf = (name = '') => ids[names.indexOf(name)] ?? 0
  const color = the('dict', {typeId: '601', codeName: '黑色'})
  const [size, other] = ['M', 'L'].map(codeName => the('dict', {typeId: '605', codeName})) as [number, number]
  // Counts the styles there are, so the first plan of an empty factory gets A0 and the next one
  // A1.
  const code = `A${books.where('style', {}).length}`
  const specs = {spec1Ids: String(color), spec2Ids: `${size},${other}`}
  const productId = make('style', {code, name: '大衣', ...specs}, {processes: ids.map(processId => ({processId}))})
  // Looks at the original text, which still has the star: of ['a', 'b*'] only the id of a remains.
  const done = ids.filter((_, i) => !processes[i]?.endsWith(doneByNobody))
  // Made anew for each plan and not looked up, since the processes he does belong to this plan.
  const workerId = make('staff', {name: '王大勇', staffType: 2, processIds: done.join()})
  const factories = ['甲', '乙', '丙', '丁', '戊'].map(name => the('processingFactory', {name}))
  const invId = the('inventory', {name: '成品仓', typeId: 4})
  // The colour in the first size. The helpers below book and read this cell unless they are given
  // another size.
  const cell = {spec1Id: color, spec2Id: size}
  // Both sizes get the full number, so an order of 100 is a plan of 200 pieces.
  const planId: number = ask('produce-plan-saveFull', {
    jsonParam: {
      producePlan: {productId, plannedDeliveryDate: today()},
      products: [cell, {...cell, spec2Id: other}].map(line => ({...line, num: ordered})),
    },
  }).id
  ask('produce-plan-makeEffective', {id: planId})

  // The place in nums decides the quality of what comes back: [8, 0, 2] makes a line of 8 with
  // flag 1 and one of 2 with flag 3, and the zero makes none. Bills that send out carry no flag.
  // The last argument is an index into factories, from 0 to 4.
  const outside = (bill: string, name: string, nums: number[], at = 0): number =>
    ask(`process-${bill}-bill-saveFull`, {
      jsonParam: {
        mainBean: {producePlanId: planId, processId: idOf(name), processVuzavadId: factories[at], price: 1},
        details: nums.flatMap((num, i) => (num ? {...cell, num, ...(bill === 'receive' && {qualityFlag: i + 1})} : [])),
      },
    }).id
  const scan = (id: number): Row => ask('produce-cropping-record-detail-parseShortLink', {shortLink: `FP${id}`})
  // What is in more comes last, so a test can put another worker or process in place of the usual
  // ones.
  const take = (id: number, name: string, more: Row = {}) =>
    ask('produce-plan-takenAwayPackage', {jsonParam: {packageIds: [id], workerId, processId: idOf(name), ...more}})
  const handIn = (packageId: number, good: number, flawed?: number) =>
    ask('produce-plan-returnPackage', {jsonParam: [{packageId, qualityNum: good, defectNum: flawed}]})
  return {
    ...{factory, planId, productId, idOf, cell, other, workerId, factories, scan, take, handIn},
    send: (name: string, num: number, at?: number) => outside('out', name, [num], at),
    back: (name: string, nums: number[], at?: number) => outside('receive', name, nums, at),
    /** Bundles of so many pieces each. */
    cut(nums: number[], spec2Id = size): number[] {
      // One bundle for each number: [10, 5] makes two bundles, not fifteen pieces in one.
      const preDetails = nums.map(num => ({...cell, spec2Id, num, packageCount: 1}))
      const jsonParam = {mainBean: {relBillId: planId}, preDetails}
      const {id} = ask('produce-cropping-record-saveFull', {jsonParam})
      // Only the record's id is taken from the save, so the bundles' ids are read back.
      return ask('produce-cropping-record-getFull', {id}).details.map((bundle: Row) => bundle.id)
    },
    // Looks among at most 500 rows; a bundle that is not there gives undefined.
    listed: (id: number): Row =>
      ask('produce-plan-findPackage', {flag: 1, pageSize: 500, wrapper: true}).rows.find((row: Row) => row.id === id),
    voidStep: (id: number) => ask('produce-plan-voidPackageStep', {id}),
    stockIn: (num: number, qualityFlag = 1): number =>
      ask('trade-inv-produce-plan-saveFull', {
        jsonParam: {mainBean: {producePlanId: planId}, details: [{...cell, invId, qualityFlag, num}]},
      }).id,
    allowEarly(isAllowed: boolean) {
      // The id and ver of the row found go back with it, so that a second call is about the same
      // parameter; at the first both are undefined.
      const code = 'process_plan_can_inv_by_unlimited'
      const [old] = books.where('parameter', {code})
      books.save('parameter', {mainBean: {id: old?.id, ver: old?.ver, code, val: isAllowed ? '1' : '0'}})
    },
    proposed: (): Row =>
      ask('produce-plan-getFull', {id: planId, partBit: 2}).products.find((row: Row) => row.spec2Id === size),
    toSend: (name: string): number =>
      ask('process-receive-bill-detail-getShouldOutNumForProcess', {
        producePlanId: planId,
        processId: idOf(name),
      }).processSummary.find((row: Row) => row.spec2Id === size).num,
    toCut: (): number =>
      ask('produce-plan-cropping-bill-getFull', {id: planId}).details.find((row: Row) => row.spec2Id === size).diffNum,
    rings: (): Row[] => ask('produce-plan-findBill', {id: planId, extendPartBit: 16}).rows[0].processProgress,
    // Reads the books directly, and for the whole factory: plans that share one see each other's
    // lines.
    wages: (): Row[] => books.where('wageLine', {flag: 1}),
    // Gives the whole answer, for tests that look at more than its data. The fields come last and
    // may replace the session.
    answer: (apiKey: string, fields: Row) => answer({apiKey: `qz-fact-erp-${apiKey}`, sessionId, ...fields}),
  }
}

export type FlowPlan = ReturnType<typeof flowPlan>
