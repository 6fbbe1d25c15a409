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

type Underway = {since: number; answer: Promise<ApiResult>}

/** What is being read, by all that it asks. */
const underway = new Map<string, Underway>()

/** In milliseconds. What was asked before it may hang in a network that the phone has left. */
const sameMoment = 1000

let changing = 0
/** Something is being saved, which will be told once it is done: until then there is nothing new to be read. */
export const isChanging = () => changing > 0

/**
 * Sends a request. What may change something is told to all screens, also where the answer was lost or somebody else was
 * first. A screen that is closed, one that is seen again and whoever hears of a change may all read the same then: what is
 * alike and on its way is one request.
 */
export function heard(apiKey: string, asked: object, send: () => Promise<ApiResult>): Promise<ApiResult> {
  if (onlyReads(apiKey)) return readOnce(JSON.stringify(asked), send)
  return isUnseen(apiKey) ? send().finally(() => underway.clear()) : change(apiKey, send)
}

async function change(apiKey: string, send: () => Promise<ApiResult>) {
  changing++
  try {
    const answer = await send()
    tell(apiKey)
    return answer
  } finally {
    changing--
    underway.clear()
    emitter.emit(EventTypes.PerhapsOutdatedEvent)
  }
}

function tell(apiKey: string) {
  underway.clear()
  for (const [event, operations] of Object.entries(told))
    if (operations.includes(apiKey)) emitter.emit(event as EventTypes)
}

function readOnce(asked: string, send: () => Promise<ApiResult>) {
  const known = underway.get(asked)
  if (known && Date.now() - known.since < sameMoment) return known.answer
  const mine: Underway = {since: Date.now(), answer: send()}
  const end = () => underway.get(asked) === mine && underway.delete(asked)
  underway.set(asked, mine)
  mine.answer.then(end, end)
  return mine.answer
}
