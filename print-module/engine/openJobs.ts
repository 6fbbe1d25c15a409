import {join} from './bytes'
import {printHost} from './host'
import {logJson} from './json'
import {PrintLogUtl} from './log'
import {endOf} from './taskCommands'

const key = 'printSvcOpenJobs'

/** What would end each job, as much white and then these bytes: a picture's rest may be long. */
type End = {white: number; bytes: number[]}

/** The jobs that printers have begun to receive and not to the end, also where the app was closed meanwhile. */
export class OpenJobs {
  private ends: Record<string, End | undefined> = {}

  async load() {
    const stored = await printHost()
      .store.load(key)
      .catch(error => PrintLogUtl.e(`openJobs ${logJson(error)}`))
    this.ends = stored ?? {}
  }
  private set(id: string, end?: End) {
    this.ends = {...this.ends, [id]: end}
    printHost()
      .store.save(key, this.ends)
      .catch(error => PrintLogUtl.e(`openJobs ${logJson(error)}`))
  }

  begin(id: string, commands: string) {
    const end = endOf(commands)
    const white = end.findIndex(byte => byte !== 0)
    this.set(id, {white, bytes: [...end.subarray(white)]})
  }
  end(id: string) {
    this.set(id)
  }

  endOf(id: string): Uint8Array | undefined {
    const end = this.ends[id]
    return end && join([new Uint8Array(end.white), Uint8Array.from(end.bytes)])
  }
}
