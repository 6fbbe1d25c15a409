import {openLayer} from '@/component/dialogs/overlay/layers'
import type {SearchFilterStore} from '@/component/lists/search-filter-store'
import {type FilterOptions, SearchFilterView} from './searchFilterView'

export {FilterDateRangeView} from './filterDateRangeView'
export {FilterInputView, FilterRangeInputView} from './filterInputView'
export {FilterTagGroupView} from './filterTagGroupView'
export {SearchDropdownView} from './searchDropdownView'
export {SearchFilterView} from './searchFilterView'

/**
 * Slides a list's filter in from the right. Answers whether it was confirmed:
 * `if (await openFilter(store.filterStore)) reload()`.
 */
export async function openFilter(store: SearchFilterStore, options: FilterOptions = {}) {
  const isConfirmed = await openLayer<boolean>(
    close => <SearchFilterView {...options} store={store} onClose={close} />,
    {edge: 'right'},
  )
  return !!isConfirmed
}
