import {PagedStore} from '@/component/lists/paged-store'
import {DwxxApi, type RowFrom, StaffApi} from '@/core/api'
import {markedName} from '@/core/names'
import {store} from '@/core/store'

/** Who does a process, numbered as on outsourcing, transfer and repair bills. */
export enum ProcessorType {
  worker = 1,
  processingVuzavad = 3,
}

export type Processor = {
  id: number | string
  name: string
  flag?: number
  /** The kind that it was loaded as. */
  processorTypeId: ProcessorType
  qzCaption?: RowFrom<DwxxApi['vuzavadListWithProcess']>['qzCaption']
}
type Named = Omit<Processor, 'processorTypeId'>
/** All of one kind. */
type Page = {rows: Named[]}

@store
export class ProcessorChooseStore extends PagedStore<Processor, Page> {
  readonly tabs = [
    {key: 'process', item: {title: '加工厂'}},
    {key: 'vuzavad', item: {title: '本厂工人'}},
  ]
  tabIndex = 0
  /** Whose doers are listed; empty for everybody. */
  processId = ''
  /** To look something up: who is disabled has his bills, too. */
  private hasDisabled = false
  /** The marked row. */
  selectIds: string[] = []

  constructor(
    private dwxxApi: DwxxApi,
    private staffApi: StaffApi,
  ) {
    super()
  }

  setUp({processId = '', marked, hasDisabled = false}: {processId?: string; marked?: string; hasDisabled?: boolean}) {
    this.processId = processId
    this.hasDisabled = hasDisabled
    this.selectIds = marked ? [marked] : []
  }
  setTabIndex(index: number) {
    this.tabIndex = index
  }
  singleSelect(id: string) {
    this.selectIds = [id]
  }
  get isFactories() {
    return this.tabIndex === 0
  }
  get placeholder() {
    if (!this.isFactories) return '请输入名称、手机号搜索'
    return this.processId ? '输入加工厂名称、针型搜索' : '输入加工厂名称搜索'
  }

  protected params() {
    const {processId, hasDisabled} = this
    if (this.isFactories) return {...(!hasDisabled && {flag: 1}), processIds: processId}
    return {...(!hasDisabled && {flagGte: 1}), staffType: 2, processId}
  }
  protected request(query: object) {
    return this.isFactories ? this.dwxxApi.vuzavadListWithProcess(query) : this.staffApi.staffByProcess(query)
  }
  protected rowsOf(data?: Page) {
    const processorTypeId = this.isFactories ? ProcessorType.processingVuzavad : ProcessorType.worker
    const nameOf = ({name, flag}: Named) => markedName(name, Number(flag) < 1)
    return (data?.rows ?? []).map(row => ({...row, name: nameOf(row), processorTypeId}))
  }
}
