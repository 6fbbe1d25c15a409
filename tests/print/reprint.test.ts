/*
 * Checks where a print of several tickets goes on after it broke off, and how long the app
 * remembers that it stopped. The print service is replaced by one that notes what it is sent and
 * follows the queue of fates; the dialogs are mocks whose answers play the user. Both tests share
 * these queues, so each leftover has to be used up or emptied.
 */
import {partlyPrinted, startsOver} from 'print-module/engine/constants'
import {expect, test, vi} from 'vitest'
import {alertConfirm, alertInput} from '@/component/dialogs/alert'
import {useGlobalData} from '@/core/inject'
import {installLogFunctions} from '@/core/log/globals'
import {UserStore} from '@/core/session/userStore'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {TicketsUnderWay} from '@/print/ticketWork'
import {hasStopped} from '@/print/unfinished'
import {labelCommands} from '../../server/docs/labelCommands'

vi.mock('@/component/dialogs/alert')
vi.mock('@/component/dialogs/toast')
/** What each print takes before it fails, if it does. */
type Fate = {failure?: string; taken?: number}
type Config = {printStateHandle?: (message: string) => void}
/**
 * vi.mock factories run before the rest of the module, so what they share has to be made by
 * vi.hoisted.
 */
const {sent, fates, config} = vi.hoisted(() => ({sent: [] as string[], fates: [] as Fate[], config: {} as Config}))
vi.mock('@/print/printing', () => {
  type Options = {onTaken: (count: number) => void}
  const printCommand = (content: string, told: (result: unknown) => void, {onTaken}: Options) => {
    sent.push(content)
    // With no fate left a print succeeds.
    const {failure, taken} = fates.shift() ?? {}
    if (taken) onTaken(taken)
    told(failure ? new Error(failure) : {code: 0, message: '打印成功'})
  }
  return {printing: {svc: {setConfig: (given: Config) => Object.assign(config, given), printCommand}}}
})
installLogFunctions()

const tickets = ['1-1', '1-2', '1-3', '1-4'].map(no => labelCommands([{title: no, lines: [], qr: 'FP1', copies: 1}]))
const printData = tickets.join('')
const broken = `断开\n${partlyPrinted}${startsOver}`

test('tickets go on after the last that came out before a print broke off, whatever the printer had taken', async () => {
  fates.push({failure: '打印机缺纸'}, {failure: broken, taken: 2}, {failure: '打印机缺纸'})
  vi.mocked(alertConfirm).mockResolvedValue(true)
  // Of the record 12 its second bundle is void.
  const packageNos = ['12-1', '12-3', '12-4', '12-5']
  // Nothing entered, a bundle that doesn't exist and one of another record are asked again. 12-1
  // is the first ticket, so the print goes on with the second. The full-width ３ means 12-3, the
  // second ticket, not the third.
  for (const answer of ['', '6', '11-3', '12-1', '３']) vi.mocked(alertInput).mockResolvedValueOnce(answer)
  await useGlobalData(AppPrintSvc).printBarCode({printData, packageNos})
  const from = (first: number) => tickets.slice(first - 1).join('')
  // With new paper the printer goes on with what it had taken: the user looks anew each time.
  expect(sent.splice(0)).toEqual([printData, printData, from(2), from(3)])
  expect(vi.mocked(alertInput)).toHaveBeenCalledTimes(5)

  // All were out.
  fates.push({failure: broken, taken: 4})
  vi.mocked(alertInput).mockResolvedValueOnce('5')
  await useGlobalData(AppPrintSvc).printBarCode({printData, packageNos})
  // 12-5 is the last ticket, so nothing is left to send.
  expect(sent.splice(0)).toEqual([printData])
})

test('where the tickets of a cutting record have stopped is known until the last one is out', async () => {
  useGlobalData(UserStore).setupLoginInfo({userId: 7})
  const svc = useGlobalData(AppPrintSvc)
  const record = {recordId: 5, about: 'A1 床次1'}
  const stopped = () => hasStopped(5, 7)
  const underWay = () => useGlobalData(TicketsUnderWay).of({recordId: 5, bundleId: 9})
  // Lets a print fail and has the user decline to go on. While the question is open, all four
  // tickets count as under way.
  const giveUp = (fate: Fate, first?: number) => {
    fates.push(fate)
    vi.mocked(alertConfirm).mockImplementationOnce(async () => {
      expect(underWay()).toMatchObject({count: 4})
      return false
    })
    return expect(svc.printBarCode({printData, tickets: record}, first)).rejects.toThrow()
  }
  await giveUp({failure: '打印机缺纸'})
  expect(await stopped()).toBe(false) // nothing has begun
  await giveUp({failure: broken, taken: 2})
  // The stop is kept for each user, and the work under way ends with the refusal.
  expect([await stopped(), await hasStopped(5, 8), underWay()]).toEqual([true, false, undefined])
  // A later attempt that prints nothing must not wipe out the stop from before.
  for (const first of [1, 3]) {
    await giveUp({failure: '打印机缺纸'}, first)
    expect(await stopped()).toBe(true)
  }

  sent.length = 0
  await svc.printBarCode({printData, tickets: {recordId: 5, bundleId: 9}}) // of one bundle alone
  expect(await stopped()).toBe(true)
  fates.push({taken: 2})
  await svc.printBarCode({printData, tickets: record}, 3)
  // The bundle's print was sent[0]. Tickets 3 and 4 came out here, so the stop is forgotten.
  expect([sent[1], await stopped()]).toEqual([tickets.slice(2).join(''), false])
  // It had taken all of them, and runs out of paper before the last is out.
  config.printStateHandle?.('打印机缺纸')
  expect(await stopped()).toBe(true)
})
