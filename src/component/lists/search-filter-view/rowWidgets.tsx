import {runInAction} from 'mobx'
import {observer} from 'mobx-react-lite'
import {type FunctionComponent, useRef} from 'react'
import {View} from 'react-native'
import {DefaultTheme, layoutMetrics, usePageWidth} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {chooseCategory} from '@/component/choosers/class-tree-view'
import {type BaseDataSelectType, chooseMany, chooseOne} from '@/component/choosers/common-choose-view'
import {DropdownMenu} from '@/component/choosers/dropdown-menu'
import {joined} from '@/component/forms/form-store'
import {Input} from '@/component/forms/input'
import {
  type FilterOption,
  type SearchFilterRow,
  type SearchFilterStore,
  SearchType,
} from '@/component/lists/search-filter-store'
import {BoxText, ClearButton, FilterBox, fieldStyles} from './filterBox'
import {FilterDateRangeView, quickDatesOf} from './filterDateRangeView'
import {FilterInputView, FilterRangeInputView} from './filterInputView'
import {FilterTagGroupView} from './filterTagGroupView'
import {selectOnly, toggleOption} from './options'
import {type SearchDropdownMethods, SearchDropdownView} from './searchDropdownView'

type Suggestion = SearchFilterStore['selectItem'][number]

export type RowHandlers = {
  /** The list screen's own picker: it hands what was chosen to `done`, as `value` and `paramValue`. */
  onPushItemClick?: (row: SearchFilterRow, done: (chosen?: Partial<SearchFilterRow>) => void) => void
  onItemDidClear?: (row: SearchFilterRow) => void
  /** Given how many days before today a tapped quick date begins. */
  onChageDateSelected?: (days: number) => void
  /** What a text field with suggestions offers for what was typed. */
  suggestionsFor?: (row: SearchFilterRow, text: string) => Suggestion[] | Promise<Suggestion[]>
}

type Props = {
  row: SearchFilterRow
  store: SearchFilterStore
  handlers: RowHandlers
  /** Changes the live row. */
  write: (changes?: Partial<SearchFilterRow>) => void
}

const empty = {value: '', paramValue: ''}

const DateRow = ({row, handlers, write}: Props) => (
  <FilterDateRangeView
    datas={quickDatesOf(row.start, row.end)}
    dateStart={row.start}
    dateEnd={row.end}
    onDateSelectChanged={({start, end, date, daysBack}) => {
      if (date !== undefined) handlers.onChageDateSelected?.(date)
      write({start, end, daysBack, isProposed: false})
    }}
  />
)

/** A row of tags; `tap` answers what the options become. */
const tagRow = (tap: (options: FilterOption[], tapped: FilterOption) => FilterOption[], multiple = false) =>
  function TagRow({row, write}: Props) {
    const {data = []} = row
    return (
      <FilterTagGroupView
        multiple={multiple}
        datas={data}
        onSelectChanged={tapped => write({data: tap(data, tapped), isProposed: false})}
      />
    )
  }

const RangeRow = ({row, write}: Props) => (
  <FilterRangeInputView
    label={row.title}
    start={row.start}
    end={row.end}
    onRangeStartChanged={start => write({start})}
    onRangeEndChanged={end => write({end})}
  />
)

const InputRow = ({row, write}: Props) => (
  <FilterInputView
    aria-label={row.title}
    value={row.value}
    placeholder={row.placeholder}
    keyboardType={row.keyboardType}
    onChangeText={text => write({value: text, paramValue: text})}
  />
)

/** A row that is filled elsewhere; `pick` answers what was chosen there. */
const boxRow = (pick: (props: Props) => Promise<Partial<SearchFilterRow> | undefined>) =>
  function BoxRow(props: Props) {
    const {row, handlers, write} = props
    return (
      <FilterBox
        label={row.title}
        value={row.value}
        placeholder={row.placeholder}
        onPress={async () => {
          const chosen = await pick(props)
          if (chosen) write(chosen)
        }}
        onClear={() => {
          write(empty)
          handlers.onItemDidClear?.(row)
        }}
      />
    )
  }

async function pickElsewhere({row, handlers, write}: Props) {
  handlers.onPushItemClick?.(row, write)
  return undefined
}

const chooserOf = ({chooseConfig}: SearchFilterRow) => ({
  type: chooseConfig?.key as BaseDataSelectType,
  title: `选择${chooseConfig?.title ?? ''}`,
  maskClosable: false,
  hasDisabled: true,
})

async function pickOne({row}: Props) {
  const chosen = await chooseOne({...chooserOf(row), queryCondition: row.chooseConfig?.queryCondition})
  return chosen && {value: chosen.name, paramValue: String(chosen.id)}
}

async function pickMany({row}: Props) {
  const chosen = await chooseMany({...chooserOf(row), initialValue: row.paramValue, initialNames: row.value})
  return chosen && joined(chosen)
}

async function pickCategory() {
  const chosen = await chooseCategory({maskClosable: false})
  return chosen && {value: chosen.name, paramValue: chosen.code}
}

function DropDownRow({row, write}: Props) {
  const menuWidth = usePageWidth() * (layoutMetrics.isPadSize() ? 0.3 : 0.4)
  const {dropDownDatas = [], value} = row
  const isChosen = (place: number) => {
    const entry = dropDownDatas[place]
    return value ? entry?.name === value : !!entry?.isSelected
  }
  return (
    <View style={fieldStyles.field}>
      <View style={{flex: 1}}>
        <DropdownMenu
          options={dropDownDatas.map(({name}) => name)}
          dropdownStyle={{height: 180, width: menuWidth}}
          renderRow={(text, place) => (
            <Txt size={15} color={isChosen(place) ? DefaultTheme.chosen.text : undefined}>
              {text}
            </Txt>
          )}
          onSelect={place => write({value: dropDownDatas[place]?.name, paramValue: dropDownDatas[place]?.paramValue})}
        >
          <BoxText value={value} placeholder={row.placeholder} />
        </DropdownMenu>
      </View>
      {!!value && <ClearButton label={row.title} onPress={() => write(empty)} />}
    </View>
  )
}

function SearchDropDownRow({row, store, handlers, write}: Props) {
  const suggestionsWidth = usePageWidth() * (layoutMetrics.isPadSize() ? 0.4 : 0.7)
  const list = useRef<SearchDropdownMethods>(null)
  const suggestions = store.selectItem.slice(0, 21)

  async function type(text: string) {
    write({value: text})
    const found = text ? ((await handlers.suggestionsFor?.(row, text)) ?? []) : []
    if (row.value !== text) return
    runInAction(() => {
      store.selectItem = found
    })
    if (found.length) list.current?.handleButtonPress()
  }

  return (
    <SearchDropdownView
      ref={list}
      options={suggestions.map(({name}) => name)}
      dropdownStyle={{height: 180, width: suggestionsWidth}}
      onSelect={place => write({value: suggestions[place]?.name, paramValue: suggestions[place]?.paramValue})}
    >
      <View style={fieldStyles.field}>
        <Input
          aria-label={row.title}
          value={row.value ?? ''}
          placeholder={row.placeholder}
          onChangeText={type}
          style={{flex: 1, height: 44}}
        />
        {!!row.value && <ClearButton label={row.title} onPress={() => write(empty)} />}
      </View>
    </SearchDropdownView>
  )
}

const widgets: Record<SearchType, FunctionComponent<Props>> = {
  [SearchType.SearchTypeDate]: DateRow,
  [SearchType.SearchTypeMutilSelect]: tagRow(toggleOption, true),
  [SearchType.SearchTypeSingleSelect]: tagRow(selectOnly),
  [SearchType.SearchTypeRange]: RangeRow,
  [SearchType.SearchTypeSearch]: boxRow(pickElsewhere),
  [SearchType.SearchTypeDropDown]: DropDownRow,
  [SearchType.SearchTypeInput]: InputRow,
  [SearchType.SearchTypeSearchDropDown]: SearchDropDownRow,
  [SearchType.SearchTypeChoose]: boxRow(pickOne),
  [SearchType.SearchTypeMutilSelectChoose]: boxRow(pickMany),
  [SearchType.SearchTypeCategory]: boxRow(pickCategory),
}

/** By the row's type. Each follows the live row by itself. */
export const rowWidgets = Object.fromEntries(
  Object.entries(widgets).map(([type, Widget]) => [type, observer(Widget)]),
) as unknown as typeof widgets
