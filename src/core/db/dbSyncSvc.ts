import {injectable} from 'tsyringe'
import {DbApi} from './dbApi'
import {DictDao} from './dictDao'

const chunk = 500

/** Brings the server's dictionary onto this device. */
@injectable()
export class DBSyncSvc {
  private readonly dictDao = new DictDao()

  constructor(private readonly dbApi: DbApi) {}

  syncData() {
    return this.execSyncDataWithType('sc_dict')
  }
  clearData() {
    return this.execClearDataWithType('sc_dict')
  }

  async execSyncDataWithType(type: string) {
    const {data} = await this.dbApi.syncData({type})
    const items = data.rows.map(row => ({...row, id: String(row.id)}))
    for (let from = 0; from < items.length; from += chunk) await this.dictDao.saveItems(items.slice(from, from + chunk))
  }

  /** Empties the whole table: there is one for all types. */
  async execClearDataWithType(_type: string) {
    await this.dictDao.clear()
  }
}
