/*
 * Checks that the code enums agree with the server's values and that the event emitter keeps its
 * listeners apart. Both are used directly, without a screen around them.
 */
import {expect, test, vi} from 'vitest'
import {DictCodes, ServerBillType} from '@/core/enums'
import {EventTypes, emitter} from '@/core/events'

const {RefreshProducePlanListEvent, RefreshInvAdjustListEvent} = EventTypes

test('codes match what the server sends, as a number or as text', () => {
  expect(String(13011)).toBe(DictCodes.SpecialProcess)
  expect(Number('2000')).toBe(ServerBillType.BILL_TYPE_FABRIC_PUR_BILL)
  // A numeric enum also maps its values back to names at run time, so the names are filtered out
  // before looking for duplicates.
  const codes = Object.values(ServerBillType).filter(code => typeof code === 'number')
  expect(new Set(codes).size).toBe(codes.length)
})

test('every listener hears its event until it leaves, also when another one fails', () => {
  vi.stubGlobal('qxlog', vi.fn())
  const [home, list, other] = [vi.fn(), vi.fn(), vi.fn()]
  // Registered first, so the others are heard only if its error doesn't stop the round.
  const failing = emitter.addListener(RefreshProducePlanListEvent, () => {
    throw new Error('gone')
  })
  const first = emitter.addListener(RefreshProducePlanListEvent, home)
  emitter.addListener(RefreshProducePlanListEvent, list)
  emitter.addListener(RefreshInvAdjustListEvent, other)
  emitter.emit(RefreshProducePlanListEvent)
  expect(qxlog).toHaveBeenCalledOnce()

  failing.remove()
  first.remove()
  emitter.emit(RefreshProducePlanListEvent)
  emitter.removeAllListeners(RefreshProducePlanListEvent)
  emitter.emit(RefreshProducePlanListEvent)
  // home left after the first event, list heard two before all were removed, and other waits for a
  // different event.
  expect([home, list, other].map(handler => handler.mock.calls.length)).toEqual([1, 2, 0])
})
