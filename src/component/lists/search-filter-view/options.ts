import type {FilterOption} from '@/component/lists/search-filter-store'

export const selectOnly = (options: FilterOption[], tapped: FilterOption): FilterOption[] =>
  options.map(option => ({...option, isSelected: option === tapped}))

/** Any number of options may be selected, or in their place the one that stands for all of them. */
export function toggleOption(options: FilterOption[], tapped: FilterOption): FilterOption[] {
  if (tapped.isSelectedAll) return selectOnly(options, tapped)
  const toggled = options.map(option => (option === tapped ? {...option, isSelected: !option.isSelected} : option))
  const hasOthers = toggled.some(option => option.isSelected && !option.isSelectedAll)
  return toggled.map(option => (option.isSelectedAll ? {...option, isSelected: !hasOthers} : option))
}
