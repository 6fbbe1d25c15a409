import {permissionMap} from '@/core/permissionMap'
import {bundleState} from '../../kinds/cutting/bundle'
import {handling} from '../../kinds/cutting/bundleLog'
import {planFor} from '../../kinds/produce/planState'
import type {Operations} from '../../operation'
import type {Sent} from '../../sent'
import type {Books} from '../../store/books'
import type {RecordOf} from '../../store/kind'
import {fromInt, sum} from '../../store/num'
import {Refusal} from '../../store/refusal'
import {now} from '../../time'
import {openProcesses} from './openProcesses'

const {packScan, packReturn, pack, cutSheet} = permissionMap.workbench.selfProduce

type Bundle = RecordOf<'bundle'>

/** A bundle that is waiting, or that somebody has. Whoever holds its ticket is told why it isn't. */
function findIn(books: Books, id: number, state: number): Bundle {
  const bundle = books.find('bundle', id)
  const {flag, packageNo, produceFlag, workerId, producePlanId} = bundle
  if (flag < 0) throw new Refusal(`包${packageNo}已作废，请取下菲票`)
  planFor(books, producePlanId ?? 0, 'bundle')
  if (produceFlag === state) return bundle
  if (produceFlag === bundleState.done) throw new Refusal(`包${packageNo}已完成全部工序`)
  if (produceFlag === bundleState.waiting) throw new Refusal(`包${packageNo}还没有分给工人，请先扫码分包`)
  throw new Refusal(`包${packageNo}已由${books.find('staff', workerId ?? 0).name}领走，请先交包，或者转包`)
}

function change(books: Books, {id, currentProcessId: processId}: Bundle, did: number, changes: Partial<Bundle>) {
  const {workerId, qualityNum = 0, defectNum = 0} = changes
  const counted = did === handling.back ? {qualityNum: fromInt(qualityNum, 4), defectNum: fromInt(defectNum, 4)} : {}
  books.save('bundleLog', {mainBean: {bundleId: id, did, processId, workerId, at: now(), ...counted}})
  books.change('bundle', id, changes)
}

/** All of them to one worker, for one process. What was done outside before it is behind them. */
function handOut(sent: Sent, books: Books) {
  const [ids, workerId, processId] = [sent.ids('packageIds'), sent.id('workerId'), sent.id('processId')]
  if (!ids.length) throw new Refusal('请先扫描需要分包的菲票!')
  if (!workerId) throw new Refusal('请选择需要分配给的工人!')
  for (const id of ids) {
    const bundle = findIn(books, id, bundleState.waiting)
    if (!bundle.currentProcessId) throw new Refusal('这个生产计划没有工序，不能分包')
    const open = openProcesses(books, bundle)
    if (!open.length) throw new Refusal(`包${bundle.packageNo}剩下的工序都已外发`)
    if (!open.some(process => process.id === processId))
      throw new Refusal(`包${bundle.packageNo}现在的工序是${open.map(({name}) => name).join('或')}，请重新扫码`)
    // What it says of the hands before is in its track.
    const begun = {takenTime: now(), handInTime: '', qualityNum: 0, defectNum: 0}
    const at = {currentProcessId: processId}
    change(books, {...bundle, ...at}, handling.out, {...at, produceFlag: bundleState.handedOut, workerId, ...begun})
  }
}

function handOver(sent: Sent, books: Books) {
  const [bundle, workerId] = [findIn(books, sent.id('packageId'), bundleState.handedOut), sent.id('workerId')]
  if (!workerId) throw new Refusal('请选择工人')
  if (bundle.workerId === workerId) throw new Refusal(`包${bundle.packageNo}已经在这位工人手里`)
  change(books, bundle, handling.over, {workerId, takenTime: now()})
}

/** Where a bundle goes once its process is done: to the plan's next one, or nowhere. */
function nextOf(books: Books, {producePlanId, currentProcessId}: Bundle): Partial<Bundle> {
  const processes = books.lines('producePlan', 'processes', producePlanId ?? 0).map(line => line.processId)
  const next = processes[processes.indexOf(currentProcessId) + 1]
  return next ? {produceFlag: bundleState.waiting, currentProcessId: next} : {produceFlag: bundleState.done}
}

/** The worker is paid for the good pieces. */
function takeBack(sent: Sent, books: Books) {
  const lines = sent.list('jsonParam')
  if (!lines.length) throw new Refusal('请先扫描需要交包的菲票!')
  if (new Set(lines.map(line => line.id('packageId'))).size < lines.length)
    throw new Refusal('有菲票重复，请删除后重试')
  for (const line of lines) {
    const bundle = findIn(books, line.id('packageId'), bundleState.handedOut)
    const [qualityNum = 0, defectNum = 0] = [line.int('qualityNum'), line.int('defectNum')].map(num => num * 10_000)
    if (qualityNum < 0 || defectNum < 0 || sum([qualityNum, defectNum]) !== bundle.num)
      throw new Refusal(`包${bundle.packageNo}有${fromInt(bundle.num, 4)}件，请核对合格品和次品的数量`)
    const {workerId, productId, currentProcessId: processId} = bundle
    const at = now()
    change(books, bundle, handling.back, {workerId, qualityNum, defectNum, handInTime: at, ...nextOf(books, bundle)})
    books.save('wageLine', {mainBean: {at, workerId, productId, processId, num: fromInt(qualityNum, 4)}})
  }
}

/** Somebody has counted the layers again. */
function changeNum(sent: Sent, books: Books) {
  const {recordId} = books.find('bundle', sent.id('id'))
  books.save('bundle', {mainBean: {id: sent.id('id'), num: sent.text('num')}}, {keepsAll: true})
  const totalNum = sum(books.where('bundle', {recordId}).map(bundle => bundle.num))
  books.change('cuttingRecord', recordId, {totalNum})
}

export const handlingOperations = {
  'qz-fact-erp-produce-plan-takenAwayPackage': {right: packScan, run: handOut},
  'qz-fact-erp-produce-plan-changeWorker': {right: pack.transfer, run: handOver},
  'qz-fact-erp-produce-plan-returnPackage': {right: packReturn, run: takeBack},
  'qz-fact-erp-produce-cropping-record-changeDetailNum': {right: [pack.edit, cutSheet.add], run: changeNum},
} satisfies Operations
