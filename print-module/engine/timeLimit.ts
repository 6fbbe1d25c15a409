import {printHost} from './host'

/** The work's own end, or this failure when it takes longer. */
export function withinTime<T>(milliseconds: number, work: Promise<T>, tooLate: () => Error): Promise<T> {
  return new Promise((resolve, reject) => {
    const stopTimer = printHost().after(milliseconds, () => reject(tooLate()))
    work.finally(stopTimer).then(resolve, reject)
  })
}
