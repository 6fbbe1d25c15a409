import {injectable} from 'tsyringe'
import {getConnection} from './connection'
import {type Dict, dictColumns} from './dict'

export const dbname = 'hfn_vuzavad_1'

const order = 'ORDER BY typeId ASC, id DESC'
const save = `INSERT OR REPLACE INTO dict (${dictColumns}) VALUES (${dictColumns.map(() => '?')})`

const sample = (id: string, codeName: string, codeValue: number): Dict => ({
  id,
  codeName,
  codeValue,
  createDate: '',
  flag: 0,
  parentCode: 0,
  showOrder: 0,
  typeId: 2,
  unitId: 20,
})

/** Reads and writes the dictionary entries kept on this device. `DBSvc.configureDB` must have opened the database. */
@injectable()
export class DictDao {
  private get db() {
    return getConnection(dbname).sqlite
  }

  async addDictItem(item: Dict) {
    await this.saveItems([item])
  }
  async addDictItems() {
    await this.saveItems([sample('100001', '一', 1), sample('100002', '二', 2)])
  }

  /** Entries that are there already are replaced. All are saved, or none. */
  async saveItems(items: Dict[]) {
    await this.db.transaction(async () => {
      for (const item of items)
        await this.db.run(
          save,
          dictColumns.map(column => item[column] ?? null),
        )
    })
  }

  async getItem(id: string): Promise<Dict | undefined> {
    return (await this.db.all<Dict>('SELECT * FROM dict WHERE id = ?', [id]))[0]
  }
  async deleteItem(id: string) {
    await this.db.run('DELETE FROM dict WHERE id = ?', [id])
  }
  async clear() {
    await this.db.run('DELETE FROM dict')
  }

  getAllItems(): Promise<Dict[]> {
    return this.db.all(`SELECT * FROM dict ${order}`)
  }
  getAllItemsWithTypeId(typeId: number): Promise<Dict[]> {
    return this.db.all(`SELECT * FROM dict WHERE typeId = ? ${order}`, [typeId])
  }

  /** Those in use, or all with `isAll`; with `sids` only those of these names. */
  async getItems({isAll, sids}: {isAll?: boolean; sids?: string[]; useCache?: boolean} = {}): Promise<Dict[]> {
    const items = await this.getAllItems()
    return items.filter(
      ({flag, codeName}) => (isAll || flag === 0) && (!sids || (codeName !== undefined && sids.includes(codeName))),
    )
  }
}
