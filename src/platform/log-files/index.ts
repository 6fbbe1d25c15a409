import {Directory, File, Paths} from 'expo-file-system'
import type {LogFiles} from './logFiles'

export type {LogFiles} from './logFiles'

function folder() {
  const logs = new Directory(Paths.document, 'logs')
  logs.create({idempotent: true, intermediates: true})
  return logs
}

export const logFiles: LogFiles = {
  list: async () =>
    folder()
      .list()
      .filter(entry => entry instanceof File)
      .map(({name, size}) => ({name, size: size ?? 0})),
  async append(name, text) {
    await new File(folder(), name).write(text, {append: true})
  },
  async read(name) {
    const file = new File(folder(), name)
    return file.exists ? file.text() : ''
  },
  async remove(name) {
    const file = new File(folder(), name)
    if (file.exists) file.delete()
  },
}
