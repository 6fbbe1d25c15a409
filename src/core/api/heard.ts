import {EventTypes, emitter} from '@/core/events'
import type {ApiResult} from '@/core/request/client'
import {accessoriesOperations as accessories} from './operations/accessories'
import {fabricOperations as fabric} from './operations/fabric'
import {invOperations as inv} from './operations/inv'
import {processOperations as process} from './operations/process'
import {produceOperations as produce} from './operations/produce'
import {isUnseen, onlyReads} from './operations/reads'
import {staffOperations as staff} from './operations/staff'

/** What each event tells of, once the server has done it. */
const told: Partial<Record<EventTypes, string[]>> = {
  [EventTypes.RefreshProducePlanListEvent]: [
    ...[produce.updateProducePlan, produce.effectiveProducePlan, produce.inEffectiveProducePlan],
    ...[produce.invalidateProducePlan, produce.produceFinish, produce.modifyProducePlan],
    ...[produce.replenishPlan, produce.invalidRecord, produce.producePurin, produce.invalidPurInRecord],
    ...[produce.updateCutSheetRecord, produce.disableCutSheetRecord],
    ...[produce.updateFabricTakenBill, produce.updateFabricRefundBill],
    ...[produce.disableFabricTakenBill, produce.disableFabricTakenRefundBill],
    ...[produce.updateAccessoriesTakenBill, produce.updateAccessoriesRefundBill],
    ...[produce.disableAccessoriesTakenBill, produce.disableAccessoriesTakenRefundBill],
    ...[process.updateOutBill, process.batchUpdateOutBill, process.invalidateOutBill],
    ...[process.updatePurInBill, process.invalidatePurInBill, process.processOutBillTransmit],
    ...[fabric.saveFabricPurOrder, fabric.invalideFabricPurOrder, fabric.fabricPurOrderBatchSave],
    ...[fabric.saveFabricPurBill, fabric.invalideFabricPurBill],
    ...[accessories.saveAccessoriesPurOrder, accessories.invalideAccessoriesPurOrder],
    ...[accessories.saveAccessoriesPurBill, accessories.invalideAccessoriesPurBill],
  ],
  [EventTypes.ProduceRecordModifyEvent]: [produce.replenishPlan],
  [EventTypes.AuthCodeChangedEvent]: [staff.addAuth, staff.delAuth],
  [EventTypes.RefreshInvAdjustListEvent]: [inv.saveInvAdjust],
}

type Answer = Promise<ApiResult>
type Read = {shareUntil: number; answer: Answer; settle: (answer: Answer) => void}

/** By all that is asked, what is on its way, the newest last. */
const underway = new Map<string, Read[]>()

/** In milliseconds. What was asked before it may hang in a network that the phone has left. */
const sameMoment = 1000

/** What was asked by now may be answered as it was before a change. */
function forget() {
  for (const reads of underway.values()) for (const read of reads) read.shareUntil = 0
}

let changing = 0
/** Something is being saved, which will be told once it is done: until then there is nothing new to be read. */
export const isChanging = () => changing > 0

/**
 * Sends a request. What may change something is told to all screens, also where the answer was lost or somebody else was
 * first. A screen that is closed, one that is seen again and whoever hears of a change may all read the same then: what is
 * alike and on its way is one request.
 */
export function heard(apiKey: string, asked: object, send: () => Answer): Answer {
  if (onlyReads(apiKey)) return readOnce(JSON.stringify(asked), send)
  return isUnseen(apiKey) ? send().finally(forget) : change(apiKey, send)
}

async function change(apiKey: string, send: () => Answer) {
  changing++
  try {
    const answer = await send()
    tell(apiKey)
    return answer
  } finally {
    changing--
    forget()
    emitter.emit(EventTypes.PerhapsOutdatedEvent)
  }
}

function tell(apiKey: string) {
  forget()
  for (const [event, operations] of Object.entries(told))
    if (operations.includes(apiKey)) emitter.emit(event as EventTypes)
}

/** Answers may overtake each other, or hang: with the first that comes all that was asked before it is answered, too. */
function readOnce(asked: string, send: () => Answer) {
  const others = underway.get(asked) ?? []
  const newest = others.at(-1)
  if (newest && Date.now() < newest.shareUntil) return newest.answer
  const mine = {shareUntil: Date.now() + sameMoment} as Read
  mine.answer = new Promise(resolve => {
    mine.settle = resolve
  })
  underway.set(asked, [...others, mine])
  const sent = send()
  const end = () => {
    const reads = underway.get(asked) ?? []
    const left = reads.slice(reads.indexOf(mine) + 1)
    for (const {settle} of reads.slice(0, reads.length - left.length)) settle(sent)
    if (left.length) underway.set(asked, left)
    else underway.delete(asked)
  }
  sent.then(end, end)
  return mine.answer
}
