/*
 * Runs printTickets against mocked dialogs, a spied-on printer and a fixed answer from the server,
 * and checks which tickets are sent to print and what the user is asked first. The setup before
 * each test puts a user, two printers and that answer in place. A test then queues the user's
 * answers in the order in which the dialogs will ask for them, calls printTickets, and reads the
 * recorded calls. The stores come from useGlobalData and are shared by the tests, so what one test
 * leaves in them must be set anew or taken out.
 */
import {beforeEach, expect, test, vi} from 'vitest'
import {alertChoice, alertConfirm, alertInput} from '@/component/dialogs/alert'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {useGlobalData} from '@/core/inject'
import {installLogFunctions} from '@/core/log/globals'
import {request} from '@/core/request/client'
import {UserStore} from '@/core/session/userStore'
import {printTickets} from '@/cutting/tickets'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {PrintStore} from '@/print/printStore'
import {TicketsUnderWay} from '@/print/ticketWork'
import {noteRecord} from '@/print/unfinished'

// Vitest hoists this call above the imports, so printTickets already gets the mocked dialogs when
// it is loaded.
vi.mock('@/component/dialogs/alert')
installLogFunctions()

const printed = vi.spyOn(AppPrintSvc.prototype, 'printBarCode')
/**
 * One block for each of the 300 package numbers below; the two counts belong together.
 */
const content = 'T 1\r\nPRINT\r\n'.repeat(300)
/**
 * Runs from 3-1 to 3-300, so a number's place in the list equals what follows the dash: 3-140 is
 * the 140th.
 */
const packageNos = Array.from({length: 300}, (_, i) => `3-${i + 1}`)
const record = {recordId: 5}
/**
 * Queues one answer, used up by one dialog. It picks by position among the choices offered, so a
 * test needn't know their labels.
 */
const choose = (place: number) =>
  vi.mocked(alertChoice).mockImplementationOnce(async (_question, choices) => choices[place])

beforeEach(() => {
  vi.clearAllMocks()
  printed.mockResolvedValue()
  useGlobalData(UserStore).setupLoginInfo({userId: 7})
  // Set again each time, because the last test empties it in the shared store.
  useGlobalData(PrintStore).printerConfigs = [
    {id: 1, connectTypeId: 1},
    {id: 2, connectTypeId: 4},
  ]
  vi.spyOn(request, 'post').mockResolvedValue({code: 0, data: {content, packageNos, about: 'A1 床次1'}})
})

test('what is just being printed is printed once more only for who says so; its bundles too', async () => {
  // The entry is made for the record alone, yet the call for bundle 9 of it below has to run into
  // the same question.
  useGlobalData(TicketsUnderWay).set(record, {taken: 142, count: 300})
  await printTickets({...record, bundleId: 9})
  expect(vi.mocked(alertConfirm).mock.calls[0]?.[0]).toContain('142 / 300')
  expect(request.post).not.toHaveBeenCalled()
  // Queued before the call: first the yes to printing once more, then the first of the choices.
  vi.mocked(alertConfirm).mockResolvedValueOnce(true)
  choose(0)
  await printTickets(record)
  // One print in all, and without a ticket to begin at: whoever says yes gets the whole record,
  // not the part after 142.
  expect(printed.mock.calls.map(([, first]) => first)).toEqual([undefined])
  // Takes the progress out again; the next test prints the same record 5 and would otherwise be
  // asked about it.
  useGlobalData(TicketsUnderWay).set(record)
})

test('a record whose tickets have stopped goes on after the last that the user has', async () => {
  // The record's id is a string here and a number in the call below; both have to lead to the same
  // note.
  await noteRecord({userId: 7, recordId: '5', about: 'A1 床次1', count: 300})
  // The first round gives up at the input, the second names the last ticket at hand.
  vi.mocked(alertInput).mockResolvedValueOnce(undefined).mockResolvedValueOnce('3-140')
  for (const _ of ['given up', 'printed']) {
    choose(0)
    await printTickets(record)
  }
  // Nothing is filled in beforehand, so the number has to come from the user.
  expect(vi.mocked(alertInput).mock.calls[0]?.[0]).not.toHaveProperty('defaultValue')
  // Two rounds, one print: 3-140 stands at place 140, so printing goes on at 141.
  expect(printed.mock.calls).toEqual([[expect.objectContaining({tickets: {...record, about: 'A1 床次1'}}), 141]])
})

test('who has set up no printer learns where that is done, and no ticket is asked for', async () => {
  useGlobalData(PrintStore).printerConfigs = undefined
  const go = vi.spyOn(appNavigation, 'push').mockReturnValue()
  // The first call is answered with no and must lead nowhere, the second with yes.
  vi.mocked(alertConfirm).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  await printTickets(record)
  expect(go).not.toHaveBeenCalled()
  await printTickets(record)
  expect(go.mock.calls).toEqual([['PrinterListScreen']])
  expect(request.post).not.toHaveBeenCalled()
})
