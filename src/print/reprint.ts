import {partlyPrinted, startsOver} from 'print-module/engine/constants'
import {labelsOf} from 'print-module/engine/labels'
import {alert, alertConfirm, alertInput} from '@/component/dialogs/alert'
import {takenBefore} from './unfinished'

/** Those of a job that are still to come. */
export const labelsFrom = (first: number, commands: string) =>
  first > 1
    ? labelsOf(commands)
        .slice(first - 1)
        .join('')
    : commands

export const isPartlyPrinted = (failure: unknown) => String(failure).includes(partlyPrinted)

/** How many labels there are, the first that the printer has not taken, and whose they are: several jobs may stop at once. */
type Stopped = {count: number; next: number; about?: string}

/**
 * With which label a job goes on that has stopped; nothing where the user doesn't want it. The printer may have lost what
 * it had taken, or print it as soon as it has paper again: only he sees how many have come out, and two tickets with one
 * code would stand for one bundle.
 */
export async function askFrom({count, next, about: name}: Stopped): Promise<number | undefined> {
  const title = `共${count}张，从第几张开始打印？`
  const about = `${name ? `${name}：` : ''}${takenBefore(next)}。请先确认有纸，等它停下后，再核对打出的最后一张`
  for (;;) {
    const text = await alertInput({title, about, defaultValue: next, keyboardType: 'number-pad', maxLength: 4})
    if (text === undefined) return
    const first = Number(text)
    if (Number.isInteger(first) && first >= 1 && first <= count) return first
    await alert(`请输入1到${count}`)
  }
}

/** The same after a failure; without a question where the printer was never sent any. */
export async function askForNext(failure: string, stopped: Stopped & {hasBegun: boolean}) {
  const {count, hasBegun, about} = stopped
  const isPartly = count > 1 && hasBegun
  const options = {title: '打印失败', cancleTitle: '不打印了', confirmTitle: '重新打印', about}
  if (!(await alertConfirm(isPartly ? failure.replace(startsOver, '') : failure, undefined, undefined, options))) return
  return isPartly ? askFrom(stopped) : 1
}
