import type {ProcessApi} from '@/core/api'
import {SaveKey} from '@/core/saveKey'
import type {ProcessDetail} from './processDetailStore'

/** A built-in process, which the factory copies into its own. */
export type ProcessTemplate = {id: number; name: string}

/** Whether it is made from cloth or from yarn. */
type ProductionType = 1 | 2

/** The factory's own processes beside the built-in ones. Subclasses carry `@store`. */
export abstract class ProcessListStore {
  process?: ProcessDetail[]
  clothProcessList?: ProcessTemplate[]
  yarnProcessList?: ProcessTemplate[]
  /** Looked for among the own processes. */
  searchToken = ''
  /** Looked for among the built-in ones. */
  searchText = ''
  /** What was last looked for: the fields may say something else already. */
  private sought = {own: '', builtIn: ''}
  protected abstract produceApi: ProcessApi
  private newestLoad = 0
  private newestTemplates = 0
  /** By template: another one is another process, not a correction of the last. */
  private copyKeys = new Map<number, SaveKey>()

  search() {
    this.sought = {own: this.searchToken, builtIn: this.searchText}
    return this.load()
  }
  async load() {
    await Promise.all([this.fetchData(), this.fetchTemplates()])
  }
  async fetchData() {
    const load = ++this.newestLoad
    const query = {pageSize: 0, searchToken: this.sought.own}
    const {data} = await this.produceApi.processList(query)
    if (load === this.newestLoad && data?.rows) this.show(data.rows)
  }
  protected show(rows: ProcessDetail[]) {
    this.process = rows
  }

  get hasTemplates() {
    return !!this.clothProcessList && !!this.yarnProcessList
  }
  private async fetchTemplates() {
    const load = ++this.newestTemplates
    await Promise.all([this.fetchTemplateData(1, load), this.fetchTemplateData(2, load)])
  }
  private async fetchTemplateData(productionType: ProductionType, load: number) {
    const query = {pageSize: 0, flag: 1, productType: 28, productionType, searchToken: this.sought.builtIn}
    const {data} = await this.produceApi.templateProcessList(query)
    if (load === this.newestTemplates && data?.rows) this.showTemplates(productionType, data.rows)
  }
  private showTemplates(productionType: ProductionType, rows: ProcessTemplate[]) {
    if (productionType === 1) this.clothProcessList = rows
    else this.yarnProcessList = rows
  }

  /** Answers the factory's new process. */
  async addToProcess(processTemplateId: number): Promise<ProcessDetail> {
    const key = this.copyKeys.get(processTemplateId) ?? new SaveKey()
    this.copyKeys.set(processTemplateId, key)
    const {data} = await key.send({
      content: () => ({processTemplateId}),
      post: (content, hashKey) => this.produceApi.copyProcessFromTemplate({...content, hashKey}),
    })
    return data
  }

  setSearchToken(text: string) {
    this.searchToken = text
  }
  setSearchText(text: string) {
    this.searchText = text
  }
}
