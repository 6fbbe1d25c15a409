import {partlyPrinted, startsOver} from 'print-module/engine/constants'
import {labelsOf} from 'print-module/engine/labels'
import {alert, alertConfirm, alertInput} from '@/component/dialogs/alert'

/** Those of a job that are still to come. */
export const labelsFrom = (first: number, commands: string) =>
  first > 1
    ? labelsOf(commands)
        .slice(first - 1)
        .join('')
    : commands

/**
 * After a failure: with which of its labels the job goes on, or nothing where the user gives it up. Only he sees how many
 * have come out: two tickets with one code would stand for one bundle.
 */
export async function askForNext(failure: string, commands: string, first: number): Promise<number | undefined> {
  const count = labelsOf(commands).length
  const isPartly = count > 1 && failure.includes(partlyPrinted)
  const options = {title: '打印失败', cancleTitle: '不打印了', confirmTitle: '重新打印'}
  if (!(await alertConfirm(isPartly ? failure.replace(startsOver, '') : failure, undefined, undefined, options))) return
  if (!isPartly) return first
  for (;;) {
    const title = `共${count}张，从第几张开始打印？`
    const text = await alertInput({title, defaultValue: first, keyboardType: 'number-pad', maxLength: 4})
    if (text === undefined) return
    const next = Number(text)
    if (Number.isInteger(next) && next >= 1 && next <= count) return next
    await alert(`请输入1到${count}`)
  }
}
