import {ProcessApi} from '@/core/api'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import type {ProcessDetail} from './processDetailStore'
import {ProcessListStore} from './processListStore'

type Id = number | string

/** The enabled processes, chosen one by one in an order of the user's own. Chosen ones stay, though disabled since. */
@store
export class ProcessChoiceStore extends ProcessListStore {
  selectedProcess: ProcessDetail[] = []
  /** Chosen as soon as they have come: what the caller had, and what was just added. */
  private awaitedIds: string[] = []
  private addKey = new SaveKey()

  constructor(protected produceApi: ProcessApi) {
    super()
  }
  awaitIds(ids: Id[] = []) {
    this.awaitedIds = [...this.awaitedIds, ...ids.map(String)]
  }
  protected show(rows: ProcessDetail[]) {
    rows.filter(({id}) => this.awaitedIds.includes(String(id))).forEach(this.choose)
    super.show(rows.filter(({id, flag}) => flag === 1 || this.placeOf(id)))
    this.awaitedIds = this.awaitedIds.filter(id => !this.placeOf(id))
  }

  /** From 1; 0 for one that is not chosen. */
  placeOf(id: Id) {
    return this.selectedProcess.findIndex(process => String(process.id) === String(id)) + 1
  }
  choose(process: ProcessDetail) {
    if (!this.placeOf(process.id)) this.selectedProcess = [...this.selectedProcess, process]
  }
  toggle(process: ProcessDetail) {
    const place = this.placeOf(process.id)
    if (place) this.selectedProcess = this.selectedProcess.filter((_, i) => i !== place - 1)
    else this.choose(process)
  }

  /** It is chosen with the next load. */
  async addProcess(name: string) {
    if (!name) throw new Error('请填写工序名称')
    let saved: {id?: Id; ver?: number} = {}
    const {data} = await this.addKey.send({
      content: () => ({name, consumerMatTypeBit: 0, ...saved}),
      post: (jsonParam, hashKey) => this.produceApi.updateProcess({jsonParam, hashKey}),
      change({data}) {
        saved = {id: data.val, ver: data.ver}
      },
    })
    this.awaitIds([data.val])
  }
}
