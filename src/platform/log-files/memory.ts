import type {LogFiles} from './logFiles'

/** Keeps the logs as long as the process lives: for tests, and for browser windows that may store nothing. */
export function memoryLogFiles(): LogFiles {
  const files = new Map<string, string>()
  return {
    list: async () => [...files].map(([name, text]) => ({name, size: text.length})),
    async append(name, text) {
      files.set(name, (files.get(name) ?? '') + text)
    },
    read: async name => files.get(name) ?? '',
    async remove(name) {
      files.delete(name)
    },
  }
}
