import {observable, runInAction} from 'mobx'

const count = observable.box(0)

/** Whether something for the form in front is still on its way, such as a picture: who leaves now would lose it. */
export const isInputUnderway = () => count.get() > 0

const add = (change: number) => runInAction(() => count.set(count.get() + change))

export async function inputUnderway<T>(work: Promise<T>): Promise<T> {
  add(1)
  try {
    return await work
  } finally {
    add(-1)
  }
}
