/*
 * Follows bundles of cut pieces through production: what a scanned ticket stands for, which
 * bundles are where, through whose hands one went, and the printing of tickets. A scan works out
 * from the ledger which processes are open to a waiting bundle. The list goes by the shown state
 * and process, and counts a bundle as done once its plan is finished. `findPackage` rearranges the
 * app's filters before it runs that list, and both print operations share `printTickets`.
 */
import {permissionMap} from '@/core/permissionMap'
import {bundleTickets} from '../../docs/bundleTickets'
import {publish} from '../../docs/document'
import {labelCommands} from '../../docs/labelCommands'
import {planStyle} from '../../figures/styleInfo'
import {bundleState, handling, states} from '../../fixed/states'
import {printProgram} from '../../kinds/basedata/printConfig'
import {bundleTicket} from '../../kinds/cutting/bundle'
import {bundleLog} from '../../kinds/cutting/bundleLog'
import {planState} from '../../kinds/produce/planState'
import {idOfCode} from '../../kinds/produce/ticketCode'
import {type Open, openTo, stillOutside} from '../../ledger/waitingBundles'
import {noRows, type Operations, type Right, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {captioned, telling} from '../../store/captions'
import {anyOf, join, type Row, sql} from '../../store/db'
import type {Answered, RecordOf} from '../../store/kind'
import {among, conditionsOf, referredBy} from '../../store/list'
import {fromInt} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {Sent} from '../../store/sent'
import {infoOf} from '../../store/tables'
import {list, ofEachCode} from '../common'
import {ownConfig, print, programOf} from '../shell/printing'
import {addLastSteps} from './lastStep'

const {cutSheet, pack, packScan, packReturn, packTracking} = permissionMap.workbench.selfProduce

/** The bundle whose ticket was scanned; nothing for any other text, nor for a ticket of a void record. */
function scanned(sent: Sent, books: Books) {
  // An unknown ticket gives null and no refusal, so among several codes it comes back as `data:
  // null`.
  const id = idOfCode(books, bundleTicket, sent.text('shortLink'))
  const [bundle] = id ? books.where('bundle', {id, flag: 1}) : []
  if (!bundle) return null
  // The ledger is asked just for a waiting bundle. In any other state nothing is open, and the
  // process stored with the bundle is shown.
  const {
    open: processes,
    possible,
    ahead,
  } = bundle.produceFlag === bundleState.waiting ? openTo(books.db, bundle) : noWork
  // The first open process wins, then the first possible one, then the stored one.
  const currentProcessId = processes[0]?.id ?? possible[0]?.id ?? bundle.currentProcessId
  // The bundle is answered as a copy with that process filled in; the stored record isn't changed.
  const [answer] = books.answer('bundle', [{...bundle, currentProcessId}], new Sent({wrapper: true})) as [
    Answered<'bundle'>,
  ]
  countGood([answer])
  // Who hands it out for what isn't open by the bills is told who has its pieces.
  const outside = possible.length > processes.length ? stillOutside(books.db, bundle, ahead) : []
  // `outside` is filled when more is possible than open: with one open and three possible the
  // ledger is asked, with equal counts it stays empty.
  return {...answer, processes, possible, outside: outside.map(({num, ...place}) => ({...place, num: fromInt(num, 4)}))}
}
const noWork: Open = {open: [], possible: [], ahead: []}

/** Defective pieces stay with their bundle: `num` says what of it is still good. */
const countGood = <R extends Row>(bundles: R[]) => telling(bundles, ({num, defectNum = 0}) => ({num: num - defectNum}))

const {waiting, done} = bundleState

/** Nobody waits for the bundles of a finished plan, whatever has become of them. */
const state = sql`iif(shownFlag = ${waiting}
  and producePlanId in (select id from producePlan where flag = ${planState.finished}), ${done}, shownFlag)`

/**
 * The keys are the beginnings of filter names, as in `takenTimeGte`; the values are the steps in
 * the log that count for them. Passing a bundle over counts as taking it.
 */
const stepsOf = {takenTime: [handling.out, handling.over], handInTime: [handling.back]}

/**
 * Also by whose hands it went through: his pay is checked by them. When it was taken and handed in is then asked of his own
 * steps: others have had it since.
 */
function soughtBy(sent: Sent, {who}: Books) {
  const text = sent.text('searchToken')
  // Without a search text there is no worker to look for, so the times are asked of the bundle
  // itself.
  if (!text) return conditionsOf(infoOf('bundle'), sent, who)
  // One end of the range is enough.
  const isAsked = ([time]: [string, number[]]) => sent.has(`${time}Gte`) || sent.has(`${time}Lte`)
  const asked = Object.entries(stepsOf).filter(isAsked)
  // Where no time is asked, a single entry with an empty name covers all three steps. No time
  // filter belongs to that name, so the range stays open.
  const handled = (asked.length ? asked : [['', Object.values(stepsOf).flat()] as const]).map(([time, did]) => {
    // The times are renamed to `at`, the log's own time, so that the filters described for
    // `bundleLog` can build the conditions.
    const range = new Sent({atGte: sent.fields[`${time}Gte`], atLte: sent.fields[`${time}Lte`]})
    const when = [
      sql`workerId in (${referredBy('staff', text, who)})`,
      ...conditionsOf(infoOf('bundleLog'), range, who),
    ]
    // Worker, step and time must fit the same log entry, and void entries don't count. With both
    // times asked there are two such conditions, which different entries may meet.
    return sql`id in (select bundleId from bundleLog where flag > 0 and did ${anyOf(did)} and ${join(when, ' and ')})`
  })
  // Found is what matches by the bundle's own fields, or what went through the hands of staff
  // matching the text. The outer brackets keep this `or` from undoing the list's other conditions.
  return [sql`(${join(conditionsOf(infoOf('bundle'), sent, who), ' and ')} or ${join(handled, ' and ')})`]
}

const bundles = list('bundle', {
  right: pack,
  others: noRows,
  also: ['state', 'states', 'processId', 'sought'],
  // Both filters go by what is shown: the computed `state` and `shownProcessId`.
  where: (sent, books) => [
    ...among(sent, 'state', state),
    ...among(sent, 'processId', sql`shownProcessId`),
    ...soughtBy(sent.part('sought'), books),
  ],
  open: sql`${state} <> ${done}`,
  daysInSight: 'billTime',
  more(rows, books) {
    const plans = books.referred('producePlan', rows, 'producePlanId')
    // Looks the rows up again as records by their own id, since the shown state and process are
    // read from there.
    const shown = books.referred('bundle', rows, 'id')
    const processes = books.referred('process', [...shown.values()], 'shownProcessId')
    return telling(addLastSteps(countGood(rows), books), row => {
      const {shownFlag = waiting, shownProcessId} = shown.get(row.id) ?? {}
      // The same rule as in the SQL of `state`. Change both together, or the filter finds bundles
      // under a state that the rows don't show.
      const isOver = shownFlag === waiting && plans.get(row.producePlanId ?? 0)?.flag === planState.finished
      const produceFlag = isOver ? done : shownFlag
      // The captions have to be replaced along with the values, or they would still name the
      // former state and process.
      const captions = {
        produceFlag: states.produceFlag[produceFlag as keyof typeof states.produceFlag],
        currentProcessId: processes.get(shownProcessId ?? 0)?.name,
      }
      return {
        produceFlag,
        currentProcessId: shownProcessId || undefined,
        ...(row.qzCaption && captioned(row, captions)),
      }
    })
  },
})

/** Through whose hands it went, the latest first. */
function track(sent: Sent, books: Books) {
  const bundle = books.find('bundle', sent.id('packageId'))
  // The left join keeps steps that have no process; their name is then empty.
  const logs = books.db.all(sql`select log.*, process.name processName from bundleLog log
    left join process on process.id = processId where bundleId = ${bundle.id} order by log.id desc`)
  const workers = books.referred('staff', logs, 'workerId')
  // A phone number is told only to those who may see it.
  const shown = books.answer('staff', [...workers.values()], sent)
  const phones = new Map(shown.map(({id, phone}) => [id, phone]))
  // `at` is cut by position: the first ten characters are the day, characters 11 to 15 the hour
  // and minute. It has to be text of that form. A phone number that wasn't told becomes empty
  // text.
  return {
    packageLogs: logs.map(({at, did, workerId, processName}) => ({
      dateCaption: at.slice(0, 10),
      time: at.slice(11, 16),
      staffName: workers.get(workerId)?.label,
      staffPhone: phones.get(workerId) ?? '',
      processName: processName ?? '',
      opName: bundleLog.fields.did.names?.[did],
    })),
    simpleProductInfo: planStyle(books, bundle.producePlanId ?? 0),
    packageInfo: books.answer('bundle', [bundle], sent)[0] as Answered<'bundle'>,
  }
}

/** Whoever goes on with them later says by `packageNos` which came out last. Of what a PC prints `url` says where it is. */
type Tickets = {about: string; content: string; packageNos: string[]; url?: string; globalId?: string}

/** For a printer beside the phone as its commands; the print program on a PC prints them itself. */
const printTickets = (right: Right[], bundlesOf: (id: number, books: Books) => RecordOf<'bundle'>[]) =>
  ({
    right,
    run(sent, books): Tickets {
      // Void bundles get no ticket, and if none is left the request is refused.
      const bundles = bundlesOf(sent.id('id'), books).filter(bundle => bundle.flag > 0)
      if (!bundles.length) throw new Refusal('裁剪记录已作废，没有菲票可以打印')
      const labels = bundleTickets(books, bundles)
      const config = ownConfig(books, sent.id('printConfigId'))
      if (!config) throw new Refusal('没有这个打印配置，请到打印设置中重新选择')
      // The first bundle can speak for all, as both callers hand over bundles of one cutting
      // record or a single bundle.
      const {serialNum} = books.find('cuttingRecord', bundles[0]?.recordId ?? 0)
      const about = `${labels[0]?.title} 床次${serialNum}`
      const packageNos = bundles.map(({packageNo}) => packageNo)
      if (config.connectTypeId !== printProgram)
        return {about, packageNos, content: labelCommands(labels, config.printerTypeId)}
      // For the print program `content` stays empty: the labels are published as a document, and
      // what `print` returns is added to the answer.
      const title = `菲票 ${labels[0]?.title}`
      return {
        about,
        packageNos,
        content: '',
        ...print(books, programOf(sent, books), title, publish(books, {kind: 'labels', title, labels})),
      }
    },
  }) satisfies SignedIn

export const bundleOperations = {
  'qz-fact-erp-produce-plan-findPackage': {
    ...bundles,
    // State and process are renamed here to the names under which the list asks for what is shown.
    // Search text and times go into `sought`, because `soughtBy` must see them together to ask the
    // times of the worker's own steps.
    run({fields: {produceFlag: state, produceFlags: states, currentProcessId: processId, ...fields}}, books) {
      const {searchToken, takenTimeGte, takenTimeLte, handInTimeGte, handInTimeLte, ...rest} = fields
      const sought = {searchToken, takenTimeGte, takenTimeLte, handInTimeGte, handInTimeLte}
      return bundles.run(new Sent({...rest, state, states, processId, sought}), books)
    },
  } as typeof bundles,
  'qz-fact-erp-produce-cropping-record-detail-parseShortLink': {
    right: [packScan, packReturn, packTracking],
    run: scanned,
  },
  'qz-fact-erp-produce-cropping-record-detail-parseShortLinks': {
    right: [packScan, packReturn, packTracking],
    run: ofEachCode(scanned),
  },
  'qz-fact-erp-produce-cropping-record-log': {right: packTracking, run: track},
  'qz-fact-erp-produce-cropping-record-getPrintPackageTicketXml': printTickets(
    [cutSheet.print, pack.print],
    (recordId, books) => books.where('bundle', {recordId: books.find('cuttingRecord', recordId).id}),
  ),
  'qz-fact-erp-produce-cropping-record-detail-getPrintTicketXml': printTickets([cutSheet, pack], (id, books) => [
    books.find('bundle', id),
  ]),
} satisfies Operations
