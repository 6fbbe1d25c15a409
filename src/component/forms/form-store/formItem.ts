import {observable} from 'mobx'
import {isValidElement, type ReactNode} from 'react'
import type {StyleProp, TextStyle, ViewStyle} from 'react-native'
import type {BaseDataSelectType} from '@/component/choosers/common-choose-view'
import {refusalOf} from '@/component/forms/validated-input/checks'
import type {Adding, Choosing, ScreenNames} from '@/component/screens/screen'
import type {Said} from './news'

/** The kinds of row in a form. */
export enum GoodsFormItemType {
  input = 0,
  /** A grid of pictures; `value` is their list. */
  image = 1,
  /** A day, as "YYYY-MM-DD" in both `value` and `paramValue`. */
  date = 2,
  switch = 3,
  /** A record from the chooser: its name in `value`, its id in `paramValue`. */
  choose = 4,
  action = 5,
  dropDown = 6,
  imageOrVideo = 7,
  inputDropDown = 8,
  text = 9,
  /** A row with sub-lines in `addtionValue`. */
  multiItems = 10,
  /** Option chips; `paramValue` is the id of the chosen one. */
  quickChoose = 11,
}

export enum DropDownType {
  season = 0,
  year = 1,
  shop = 2,
  dateUnit = 3,
}

export type FormKeyboard =
  'default' | 'phone-pad' | 'number-pad' | 'numeric' | 'decimal-pad' | 'numbers-and-punctuation'

/** What every row of a form may say. */
type Common = {
  title?: string
  /** What the row shows. */
  value?: unknown
  /** What is sent; `value` where this is empty. */
  paramValue?: unknown
  placeholder: string
  isRequired: boolean
  /** Said when it is required and empty, in place of its title and 必填. */
  missing?: string
  /** Why what is entered can't be saved, in a whole sentence. */
  refuse?: (value: string) => string | undefined
  disabled: boolean
  hidden: boolean
  arrowHidden: boolean
  group?: string
  /** Several are chosen: `value` has their names, `paramValue` their ids, both joined by commas. */
  isMultiple?: boolean
  /** Can be emptied by a press. */
  showClear?: boolean
  subTitle?: ReactNode
  subTitleStyle?: StyleProp<TextStyle>
  wrapStyle?: StyleProp<ViewStyle>
  valueTextStyle?: StyleProp<TextStyle>
  /** Draws something else in the row's place: a grid, a panel. It is sent nowhere. */
  panel?: () => ReactNode
  subValue?: unknown
  paramSubValue?: string
  addtionValue?: unknown
  /** Lays what two people have made of `addtionValue` together, where it is no list of things with ids. */
  merge?: (before: any, theirs: any, mine: any) => any
  /** What it holds beside its value: what others have made of that is told by these words. */
  said?: (row: any) => Said[]
  /** The field under which the owner saves the value, where it is not `key`. */
  propShowKey?: string
}

type Typed = {
  keyboardType: FormKeyboard
  /** Checks the text; see the row cell's `validator`. */
  valueCheckProcessHandler: ((text: string) => {errorMsg?: string; value?: string} | undefined) | null
  autoFocus?: boolean
  /** The most characters that it takes. */
  maxLength?: number
  /** One of the built-in checks. */
  validatorType?: number
}
type Pictures = {
  numberOFCol?: number
  /** The most that it takes. */
  maxNumberOFImage?: number
}
type Chosen = {
  /** Runs instead of the chooser. */
  handler: ((row: any) => void) | null
  /** Which records the chooser offers; the row's `key` names them where this is absent. */
  dataKey?: BaseDataSelectType
  queryCondition?: Record<string, unknown>
  excludeIds?: unknown[]
  /** The record chosen so far leads the chooser's list, as several always do. */
  chosenFirst?: boolean
  /** What is chosen, where the title does not name it: the chooser's title is 选择 and this. */
  noun?: string
  /** Over its chooser, where that is not 选择 and the noun. */
  chooserTitle?: string
  /** Whether a tap beside the chooser closes it. */
  maskClosable?: boolean
  /** In place of the chooser: a list of records on a screen of its own, and what it is told. */
  chooseOn?: {screen: keyof ScreenNames; params?: Choosing}
  /** Where a record that is lacking can be added on the way. */
  add?: Adding
  /** The whole record that was chosen: its rate, its colour card. */
  chosen?: unknown
  /** How a chosen record is named and sent, where that is not its `name` and `id`. */
  named?: (record: any) => {id?: unknown; name?: string}
}
type Options = {quickChooseData?: {id: any; title: string}[]}

/** What only some kinds of row say. */
type Special = {
  [GoodsFormItemType.input]: Typed
  [GoodsFormItemType.image]: Pictures
  [GoodsFormItemType.date]: {
    /** Nothing has happened on it yet: it may be one to come. */
    isPlanned?: boolean
  }
  [GoodsFormItemType.switch]: {
    /** Runs instead of the switch. */
    handler: ((row: any) => void) | null
  }
  [GoodsFormItemType.choose]: Chosen
  [GoodsFormItemType.action]: {onValueClick?: () => void}
  [GoodsFormItemType.dropDown]: Options
  [GoodsFormItemType.imageOrVideo]: Pictures
  [GoodsFormItemType.inputDropDown]: Typed & Options
  [GoodsFormItemType.text]: object
  [GoodsFormItemType.multiItems]: {
    /** Column heads of its grid. */
    header?: unknown[]
  }
  [GoodsFormItemType.quickChoose]: Options & {
    /** Runs instead of the choice, and is told it. */
    handler: ((row: any, option?: any) => void) | null
  }
}
type AnyField = {[Type in GoodsFormItemType]: keyof Special[Type]}[GoodsFormItemType]
type Flat<T> = {[Field in keyof T]: T[Field]}
/** What a row of each kind says; of another kind's fields it has none. */
type Kinds = {
  [Type in GoodsFormItemType]: Flat<
    Common & Special[Type] & {[Field in Exclude<AnyField, keyof Special[Type]>]?: undefined}
  >
}
/** Drawn by its owner, or by itself. */
type Plain = Flat<Common & Options & {[Field in Exclude<AnyField, keyof Options>]?: undefined}>

/** The row's identity in its form, and the name under which its value is sent. */
type Named<Key> = {key: Key}

/** One row of a form. Rows are made by `getFormItem`, which fills in what the owner leaves out. */
export type FormItem<Key extends string = string, Type extends GoodsFormItemType = GoodsFormItemType> =
  {[T in Type]: Named<Key> & {type: T} & Kinds[T]}[Type] | (Named<Key> & {type?: undefined} & Plain)

/** As much of a row as its owner says; its kind goes with what only this kind has. */
export type FormItemFields<Key extends string = string, Type extends GoodsFormItemType = GoodsFormItemType> =
  | {[T in Type]: Named<Key> & {type: T} & MoreOf<T> & {title?: string}}[Type]
  | (Named<Key> & {type?: undefined} & Partial<Plain>)

/** What else there is to say of a row of this kind. */
export type MoreOf<Type extends GoodsFormItemType> = Partial<Omit<Kinds[Type], 'title'>>

/** What of a row changes later, whatever its kind. */
export type RowChange = Partial<Common & Typed & Pictures & Chosen & Options>

/** Each field of a row is observed by itself, and kept as it is: styles, elements and functions are no data. */
export const getFormItem = <Key extends string>(fields: FormItemFields<Key>) =>
  observable(
    {
      paramValue: '',
      placeholder: '',
      keyboardType: 'default' as const,
      isRequired: false,
      disabled: false,
      hidden: false,
      arrowHidden: false,
      handler: null,
      valueCheckProcessHandler: null,
      ...(fields as object),
    },
    {},
    {deep: false},
  ) as unknown as FormItem<Key>

/** What a row sends: `paramValue` where it holds something, else `value`; of pictures the ids. */
const sentValue = ({type, value, paramValue}: FormItem) =>
  type === GoodsFormItemType.image && Array.isArray(value)
    ? value.map(({fileid}) => fileid).join(',')
    : paramValue || (isValidElement(value) ? undefined : value)

/** 0 and false are values, blanks are none. */
export const isEmptyValue = (value: unknown) =>
  value === undefined ||
  value === null ||
  ((typeof value === 'string' ? value.trim() : value) as {length?: number}).length === 0

/** The fields that a form's rows send; fails at the first row that is required and empty, or that holds no number. */
export function formParams<Key extends string>(rows: Iterable<FormItem<Key>>) {
  const params: {[K in Key]?: any} = {}
  for (const row of rows) {
    const value = sentValue(row)
    if (isEmptyValue(value)) {
      if (row.isRequired) throw new Error(row.missing ?? `${row.title}必填`)
      continue
    }
    const why = row.refuse?.(String(value))
    if (why) throw new Error(why)
    const refusal = row.type === GoodsFormItemType.input && refusalOf(String(value), row)
    if (refusal) throw new Error(`${row.title}：${refusal}`)
    params[row.key] = value
  }
  return params
}
