import {BizParamsStore} from '@/core/bizParamsStore'
import {PermissionSvc} from '@/core/permissionSvc'
import {store} from '@/core/store'
import {entryGroups} from '@/entries/workbench'

/** Derived anew whenever the rights, the main material's name or the search text change. */
@store
export class WorkbenchStore {
  searchToken = ''

  constructor(
    private permissionSvc: PermissionSvc,
    private bizParamsStore: BizParamsStore,
  ) {}

  search(text: string) {
    this.searchToken = text
  }

  /** Every group with its entries, whether the role may see them or not. */
  get dataSource() {
    const may = ({id}: {id: string}) => this.permissionSvc.hasPermission(id)
    return entryGroups.map(group => ({
      ...group,
      show: may(group.right),
      items: group.items.map(({title, right, ...item}) => ({
        ...item,
        title: this.bizParamsStore.titleOf(title),
        show: may(right),
      })),
    }))
  }

  /** What is drawn: an entry needs its own right and its group's, and the searched text in its title. */
  get allData() {
    const searched = this.searchToken.trim()
    return this.dataSource
      .map(group => ({
        ...group,
        items: group.items.filter(({show, title}) => show && title.includes(searched)),
      }))
      .filter(({show, items}) => show && items.length > 0)
  }
}
