import {observable} from 'mobx'
import {isValidElement, type ReactNode} from 'react'
import type {StyleProp, TextStyle, ViewStyle} from 'react-native'
import type {BaseDataSelectType} from '@/component/choosers/common-choose-view'
import {refusalOf} from '@/component/forms/validated-input/checks'
import type {Adding, Choosing, ScreenNames} from '@/component/screens/screen'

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

/** One row of a form. Rows are made by `getFormItem`, which fills in what the owner leaves out. */
export type FormItem<Key extends string = string> = {
  /** The row's identity in its form, and the name under which its value is sent. */
  key: Key
  title?: string
  type?: GoodsFormItemType
  /** What the row shows. */
  value?: unknown
  /** What is sent; `value` where this is empty. */
  paramValue?: unknown
  placeholder: string
  keyboardType: FormKeyboard
  isRequired: boolean
  /** Said when it is required and empty, in place of its title and 必填. */
  missing?: string
  disabled: boolean
  hidden: boolean
  arrowHidden: boolean
  /** Runs instead of the built-in action of a choose, switch or quick row; of the last it is told the option too. */
  handler: ((row: any, option?: any) => void) | null
  /** Why what is entered can't be saved, in a whole sentence. */
  refuse?: (value: string) => string | undefined
  /** Checks the text of an input row; see the row cell's `validator`. */
  valueCheckProcessHandler: ((text: string) => {errorMsg?: string; value?: string} | undefined) | null
  group?: string
  /** Which records the chooser offers; the row's `key` names them where this is absent. */
  dataKey?: BaseDataSelectType
  queryCondition?: Record<string, unknown>
  excludeIds?: unknown[]
  /** Several are chosen: `value` has their names, `paramValue` their ids, both joined by commas. */
  isMultiple?: boolean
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
  quickChooseData?: {id: any; title: string}[]
  showClear?: boolean
  subTitle?: ReactNode
  subTitleStyle?: StyleProp<TextStyle>
  wrapStyle?: StyleProp<ViewStyle>
  valueTextStyle?: StyleProp<TextStyle>
  autoFocus?: boolean
  /** The most characters that an input row takes. */
  maxLength?: number
  /** One of the built-in checks of an input row. */
  validatorType?: number
  onValueClick?: () => void
  numberOFCol?: number
  /** The most pictures that a picture row takes. */
  maxNumberOFImage?: number
  /** Draws something else in the row's place: a grid, a panel. It is sent nowhere. */
  panel?: () => ReactNode
  subValue?: unknown
  paramSubValue?: string
  addtionValue?: unknown
  /** Lays what two people have made of `addtionValue` together, where it is no list of things with ids. */
  merge?: (before: any, theirs: any, mine: any) => any
  /** Column heads of a multi-line row's grid. */
  header?: unknown[]
  /** The field under which the owner saves the value, where it is not `key`. */
  propShowKey?: string
}

export type FormItemFields<Key extends string = string> = Partial<FormItem<Key>> & {key: Key}

/** Each field of a row is observed by itself, and kept as it is: styles, elements and functions are no data. */
export const getFormItem = <Key extends string>(fields: FormItemFields<Key>): FormItem<Key> =>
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
      ...fields,
    },
    {},
    {deep: false},
  )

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
