import {partlyPrinted, startsOver} from 'print-module/engine/constants'
import {expect, test, vi} from 'vitest'
import {alertConfirm, alertInput} from '@/component/dialogs/alert'
import {useGlobalData} from '@/core/inject'
import {installLogFunctions} from '@/core/log/globals'
import {AppPrintSvc} from '@/print/appPrintSvc'
import {labelCommands} from '../../server/docs/labelCommands'

vi.mock('@/component/dialogs/alert')
vi.mock('@/component/dialogs/toast')
const {sent, failures} = vi.hoisted(() => ({sent: [] as string[], failures: [] as string[]}))
vi.mock('@/print/printing', () => {
  const printCommand = (content: string, told: (result: unknown) => void) => {
    sent.push(content)
    const failure = failures.shift()
    told(failure ? new Error(failure) : {code: 0})
  }
  return {printing: {svc: {setConfig: () => {}, printCommand}}}
})

test('tickets that came out before a print broke off aren’t printed twice', async () => {
  installLogFunctions()
  const tickets = ['1-1', '1-2', '1-3', '1-4'].map(no => labelCommands([{title: no, lines: [], qr: 'FP1', copies: 1}]))
  failures.push(`断开\n${partlyPrinted}${startsOver}`, '打印机缺纸')
  vi.mocked(alertConfirm).mockResolvedValue(true)
  for (const answer of ['0', '5', '3']) vi.mocked(alertInput).mockResolvedValueOnce(answer)
  await useGlobalData(AppPrintSvc).printBarCode({printData: tickets.join('')})
  const rest = tickets.slice(2).join('')
  expect(sent).toEqual([tickets.join(''), rest, rest])
  // What the printer refused at once is all still to come: no question how much of it there is.
  expect(alertInput).toHaveBeenCalledTimes(3)
})
