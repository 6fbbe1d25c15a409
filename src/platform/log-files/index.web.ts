import type {LogFiles} from './logFiles'
import {memoryLogFiles} from './memory'

export type {LogFiles} from './logFiles'

const table = 'lines'

/** One row for each text that was appended: [name, time, size]. So sizes are known without reading a text. */
type Key = [name: string, time: number, size: number]

const rowsOf = (name: string) => IDBKeyRange.bound([name], [name, []])

const done = <T>(request: IDBRequest<T>) =>
  new Promise<T>((resolve, reject) => {
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

function browserLogFiles(): LogFiles {
  let database: Promise<IDBDatabase> | undefined

  function open() {
    const request = indexedDB.open('logs', 1)
    request.onupgradeneeded = () => request.result.createObjectStore(table)
    return done(request)
  }

  async function rows(mode: IDBTransactionMode) {
    database ??= open()
    return (await database).transaction(table, mode).objectStore(table)
  }

  return {
    async list() {
      const sizes = new Map<string, number>()
      const keys = (await done((await rows('readonly')).getAllKeys())) as unknown as Key[]
      for (const [name, , size] of keys) sizes.set(name, (sizes.get(name) ?? 0) + size)
      return [...sizes].map(([name, size]) => ({name, size}))
    },
    async append(name, text) {
      const key: Key = [name, performance.timeOrigin + performance.now(), text.length]
      await done((await rows('readwrite')).add(text, key))
    },
    read: async name => (await done<string[]>((await rows('readonly')).getAll(rowsOf(name)))).join(''),
    async remove(name) {
      await done((await rows('readwrite')).delete(rowsOf(name)))
    },
  }
}

export const logFiles = globalThis.indexedDB ? browserLogFiles() : memoryLogFiles()
