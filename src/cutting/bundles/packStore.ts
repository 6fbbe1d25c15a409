import {CountedDays} from '@/component/lists/date-filter-view'
import {PagedStore} from '@/component/lists/paged-store'
import {chooseRow, codeListRow, filterOf, type SearchFilterRow, SearchType} from '@/component/lists/search-filter-store'
import {type Answered, ProduceApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import {mayPrintTickets} from '../tickets'

const {pack, packScan, packReturn, packTracking} = permissionMap.workbench.selfProduce

/** What became of a bundle last. */
type Step = {
  id: number
  ver: number
  /** 1 given out, 2 given to another, 3 handed in. */
  did: number
  at: string
  opName: string
  staffName?: string
  processName?: string
  qualityNum?: number
  defectNum?: number
}
export type Bundle = Answered<'bundle'> & {lastStep?: Step}

/** Whoever may do a step may take it back. */
const rights: Record<number, {id: string}> = {1: packScan, 2: pack.transfer, 3: packReturn}

/** In whose hands a bundle is. */
export const bundleState = {waiting: 0, handedOut: 1, done: 2}

const daysRow = <Key extends string>(key: Key, title: string): SearchFilterRow<Key> => ({
  key,
  type: SearchType.SearchTypeDate,
  title,
})

const isHandsTime = (field: string) => /^(taken|handIn)Time/.test(field)

/** All bundles that were cut in some days, and where they are. */
@store
export class CutSheetPackStore extends PagedStore<Bundle> {
  readonly days = new CountedDays()
  readonly filterStore = filterOf(() => [
    codeListRow('produceFlags', '状态', 'domainProduceProduceFlag'),
    daysRow('takenTime', '领包时间'),
    daysRow('handInTime', '交包时间'),
    chooseRow('currentProcessId', '工序', 'process'),
  ])

  constructor(
    readonly produceApi: ProduceApi,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get canPrint() {
    return mayPrintTickets(pack.print)
  }
  get canTransfer() {
    return this.permissionSvc.hasPermission(pack.transfer.id)
  }
  /** Its pieces are counted anew as long as nobody has worked on them. */
  canChangeNum({lastStep}: Bundle) {
    return !lastStep && this.permissionSvc.hasPermission(pack.edit.id)
  }
  get canTracking() {
    return this.permissionSvc.hasPermission(packTracking.id)
  }
  /** When it changed hands was asked for: when it was cut doesn't matter then. */
  get isByHands() {
    return Object.keys(this.query).some(isHandsTime)
  }
  get daysName() {
    return this.isByHands ? this.filterStore.daysName : super.daysName
  }
  canVoid({lastStep}: Bundle) {
    const right = rights[lastStep?.did ?? 0]
    return !!right && this.permissionSvc.hasPermission(right.id)
  }
  /** Whether a tap may do anything at all. */
  get canDoAnything() {
    const isAllowed = [pack.edit, ...Object.values(rights)].some(({id}) => this.permissionSvc.hasPermission(id))
    return this.canPrint || this.canTracking || isAllowed
  }
  async voidStep({id, ver}: Step) {
    await this.produceApi.cutSheetVoidPackageStep({id, ver})
  }
  protected params() {
    const chosen = super.params()
    const isByHands = Object.keys(chosen).some(isHandsTime)
    return {flag: 1, orderBy: '', ...(!isByHands && this.days.query('billTime')), ...chosen}
  }
  protected request(query: object) {
    return this.produceApi.cutSheetPackageList(query)
  }

  /** Answers what gives a bundle to another worker, and can be called again after a failure: it counts once. */
  transferOf(bundle: Bundle, worker: {id: number; name: string}) {
    const saveKey = new SaveKey()
    return async () => {
      await saveKey.send({
        content: () => ({
          ...{packageId: bundle.id, workerId: worker.id},
          ...{fromWorkerId: bundle.workerId, processId: bundle.currentProcessId},
        }),
        post: (content, hashKey) => this.produceApi.cutSheetTransferPackage({...content, hashKey}),
      })
      const takenTime = DateUtils.currentTime()
      const qzCaption = {...bundle.qzCaption, workerId: worker.name}
      this.replaceRow({...bundle, workerId: worker.id, takenTime, qzCaption})
    }
  }
}
