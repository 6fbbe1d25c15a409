import {partlyPrinted, startsOver} from 'print-module/engine/constants'
import {labelsOf} from 'print-module/engine/labels'
import {alert, alertConfirm, alertInput} from '@/component/dialogs/alert'
import {plainSigns} from '@/core/typedSigns'

/** Those of a job that are still to come. */
export const labelsFrom = (first: number, commands: string) =>
  first > 1
    ? labelsOf(commands)
        .slice(first - 1)
        .join('')
    : commands

export const isPartlyPrinted = (failure: unknown) => String(failure).includes(partlyPrinted)

/** The 包号 of each ticket, and whose they are: several jobs may stop at once. */
type Stopped = {packageNos: string[]; about?: string}

const placeIn = (packageNo: string) => Number(packageNo.split('-').at(-1))

/**
 * With which ticket a job goes on that has stopped, 1 being the first; nothing where the user doesn't want it. The printer
 * may have lost what it had taken, or print it as soon as it has paper again: only he sees which came out last, and two
 * tickets with one code would stand for one bundle.
 */
export async function askFrom({packageNos, about: name}: Stopped): Promise<number | undefined> {
  const last = packageNos.at(-1) ?? ''
  const record = last.slice(0, last.lastIndexOf('-') + 1)
  const question = {
    title: `最后打出的一张，包号是${record}几？`,
    about: `${name ? `${name}：` : ''}请先确认有纸，等它停下后再看`,
    placeholder: '一张也没打出就填0',
    keyboardType: 'number-pad',
    maxLength: 12,
  } as const
  for (;;) {
    const text = await alertInput(question)
    if (text === undefined) return
    const typed = plainSigns(text).trim()
    const place = typed.startsWith(record) ? typed.slice(record.length) : typed
    if (/^\d+$/.test(place) && Number(place) <= placeIn(last))
      return packageNos.filter(no => placeIn(no) <= Number(place)).length + 1
    await alert(`请输入1到${placeIn(last)}，一张也没打出就填0`)
  }
}

/** The same after a failure; without a question where the printer was never sent any. */
export async function askForNext(failure: string, stopped: Stopped & {hasBegun: boolean}) {
  const {packageNos, hasBegun, about} = stopped
  const isPartly = packageNos.length > 1 && hasBegun
  const options = {title: '打印失败', cancleTitle: '不打印了', confirmTitle: '重新打印', about}
  if (!(await alertConfirm(isPartly ? failure.replace(startsOver, '') : failure, undefined, undefined, options))) return
  return isPartly ? askFrom(stopped) : 1
}
