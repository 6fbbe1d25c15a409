import type {PrintTask} from '../engine/types'
import {getNowFormatDate} from '../engine/util'
import {scenes} from './types'

/** A task as lists show it. */
export type ShownTask = PrintTask & {billNo?: string; printDate?: string; sceneName?: string}

/** It stands at the beginning; the rest is long. */
export const billNoOf = (document: string) => /<main\b[^>]*\sbillNo=(["'])(.*?)\1/.exec(document.slice(0, 2000))?.[2]

/** In its place: the engine goes on with it. */
export function decorate(task: ShownTask) {
  task.printDate = getNowFormatDate()
  task.sceneName = scenes.filter(({type}) => type === String(task.sceneId)).map(({name}) => `打印${name}`)[0]
  if (String(task.sceneId) === '1') task.billNo = billNoOf(task.content)
}
