import {DatabaseSync} from 'node:sqlite'
import {isBusy} from './store/db'

/**
 * Takes what this file stands for, and answers how to let go; nothing where somebody else has it, also after so many
 * milliseconds. The system itself lets go when the process ends, however that happens.
 */
export function hold(file: string, patience = 0): (() => void) | undefined {
  const lock = new DatabaseSync(file, {timeout: patience})
  try {
    lock.exec('pragma journal_mode = memory; begin exclusive')
    return () => lock.close()
  } catch (error) {
    lock.close()
    if (!isBusy(error)) throw error
  }
}

/** Whether any program has this database open. */
export function isInUse(file: string): boolean {
  const db = new DatabaseSync(file)
  try {
    db.exec('pragma locking_mode = exclusive; begin immediate; rollback')
    return false
  } catch (error) {
    return isBusy(error) // all else is told by whoever opens it next
  } finally {
    db.close()
  }
}
