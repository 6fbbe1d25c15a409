/*
 * Reports by repairer and style how many pieces went out, came back and are still missing. The
 * filter offers a style and a repairer, each chosen through a picker; `params` turns the choice
 * into the query, and `rowsOf` adds to the answer what a product cell shows. The type of the
 * repairer does not fit into the filter row and is kept in the store beside it, so the two have to
 * be joined again for each query.
 */
import {observer} from 'mobx-react-lite'
import {Page} from '@/component/basics/page'
import {FilterButton} from '@/component/lists/filter-button'
import type {GroupColumn} from '@/component/lists/group-by-view'
import {filterOf, SearchType} from '@/component/lists/search-filter-store'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {type RowFrom, StatisticApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {type Processor, pickProcessor} from '@/partner'
import {filterReport, GroupedReport, GroupedReportStore, type Pictured, pickStyle, useReport} from '@/statistics'

const {provider, inv} = permissionMap.workbench
/** Who may enter a factory that is new; the figures are also read by others. */
const adders = [provider.processingFactor.add, inv.repair.out.add, inv.repair.in.add]

/**
 * Derived from the api's answer; `Shown` is the same row with the product fields that `rowsOf`
 * adds.
 */
type Repaired = RowFrom<StatisticApi['summaryDefectiveRepairDetail']>
type Shown = Repaired & Pictured

const header: GroupColumn<Shown>[] = [
  {title: '加工厂/工人', key: 'qzCaption.repairerId', width: 80},
  {title: '款式', key: 'imageUrls', width: 118, type: 'product'},
  {title: '返修', key: 'repairNum', width: 50},
  {title: '归还', key: 'receiveNum', width: 50},
  {title: '剩余', key: 'diffNum', width: 50},
]

/** By repairer and style: what went out, what came back, what he still has. */
@store
export class DefectiveRepairStatisticStore extends GroupedReportStore<Repaired, Shown> {
  /** A factory or a worker. */
  processorTypeId?: Processor['processorTypeId']
  readonly filterStore = filterOf(() => [
    {key: 'matProductId', type: SearchType.SearchTypeSearch, title: '款号', placeholder: '请选择'},
    {key: 'repairerId', type: SearchType.SearchTypeSearch, title: '加工厂/工人', placeholder: '选择加工厂/工人'},
  ])

  constructor(
    private statisticApi: StatisticApi,
    private docSvc: DocSvc,
    private permissionSvc: PermissionSvc,
  ) {
    super()
  }
  get header() {
    return header
  }
  async pickRepairer() {
    // One of the three rights is enough to make this false; it is true only for somebody who has
    // none of them.
    const isRead = !adders.some(({id}) => this.permissionSvc.hasPermission(id))
    const chosen = await pickProcessor({isRead, hasDisabled: true})
    // Leaving the picker without a choice returns undefined and keeps the type of the earlier
    // choice.
    if (!chosen) return
    // The filter row takes only a text and an id, so the type is stored here for `params` to find.
    this.setType(chosen.processorTypeId)
    return {value: chosen.name, paramValue: String(chosen.id)}
  }
  private setType(type: Processor['processorTypeId']) {
    this.processorTypeId = type
  }

  protected params() {
    const chosen = super.params()
    // The stored type outlives a cleared filter, so it is sent only together with a repairer.
    // After choosing one of type 2 and clearing the field again, the query names neither.
    return chosen.repairerId ? {repairerTypeId: this.processorTypeId, ...chosen} : chosen
  }
  protected request(query: object) {
    return this.statisticApi.summaryDefectiveRepairDetail(query)
  }
  protected rowsOf(data?: {rows?: Repaired[]}) {
    // Each row is copied with the style's code, name and pictures under the names that the product
    // column uses. An answer without rows stays undefined.
    return data?.rows?.map(row => ({
      ...row,
      code: row.matProductCode,
      name: row.matProductName,
      imageUrls: this.docSvc.picturesIn(row, 'matProductImgIds'),
    }))
  }
}

export const DefectiveRepairStatisticScreen = withLocalStore(
  observer(() => {
    const store = useLocalStore<DefectiveRepairStatisticStore>()
    const load = useReport(store)
    // The filter has just two rows that open a picker, so a key other than the style's means the
    // repairer. A third row would need a case of its own here.
    const pick = ({key}: {key: string}) => (key === 'matProductId' ? pickStyle() : store.pickRepairer())
    const filter = () => filterReport({filter: store.filterStore, load, pick})
    return (
      <Page>
        <NavigationHeader
          titleItem="次品返厂"
          rightItem={
            <FilterButton isSet={store.filterStore.isSet} onPress={filter} style={{height: 44, paddingHorizontal: 8}} />
          }
        />
        <GroupedReport store={store} />
      </Page>
    )
  }),
  DefectiveRepairStatisticStore,
)
