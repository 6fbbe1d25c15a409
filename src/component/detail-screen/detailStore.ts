import {store} from '@/core/store'

type Detail<R> = {record: R; lines?: any[]}

/** One record with its lines, to read. */
@store
export class DetailStore<R extends object = any> {
  id?: number | string
  record?: R
  lines: any[] = []

  /** Most bills answer `{mainBean, details}`: `toDetail` turns that into what this answers. */
  protected async read(_id: number | string): Promise<Detail<R> | undefined> {
    return undefined
  }

  async open(id: number | string) {
    const detail = await this.read(id)
    if (!detail?.record) throw new Error('没有找到这条记录，可能已被删除')
    this.show(id, detail)
  }
  private show(id: number | string, {record, lines = []}: Detail<R>) {
    this.id = id
    this.record = record
    this.lines = lines
  }
}

export const toDetail = (data: any) => ({record: data?.mainBean, lines: data?.details})
