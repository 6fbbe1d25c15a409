import type {ReactNode} from 'react'
import {InputValidatorType} from '@/component/forms/validated-input/checks'
import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {joinNames} from '@/core/names'
import {type FormItemFields, GoodsFormItemType, type MoreOf} from './formItem'

export type Named = {id?: unknown; name?: string}

/** A row of a form's table in one line: what it is called, what it holds, and what else is special about it. */
const row =
  <Type extends GoodsFormItemType>(type: Type) =>
  <Key extends string>(key: Key, title: string, value?: unknown, more?: MoreOf<Type>) =>
    ({key, title, type, value: value ?? '', ...more}) as unknown as FormItemFields<Key, Type>

export const inputRow = row(GoodsFormItemType.input)
export const readRow = row(GoodsFormItemType.text)

/** For an input row whose digits are a name, as those of a bank card: 0012 stays 0012. */
export const digits = {keyboardType: 'number-pad', validatorType: InputValidatorType.numString} as const

/** Pictures: the ids that stand in this field of the record, `maxNumberOFImage` of them at most. */
export const imageRow = <Key extends string>(
  key: Key,
  title: string,
  record?: object,
  more?: MoreOf<GoodsFormItemType.image>,
) => row(GoodsFormItemType.image)(key, title, useGlobalData(DocSvc).picturesIn(record, key), {numberOFCol: 5, ...more})

/** Something else among the rows: a grid, a panel. What is entered in it belongs into the store's `entered`. */
export const panelRow = <Key extends string>(
  key: Key,
  panel: () => ReactNode,
  more?: MoreOf<GoodsFormItemType.text> & {title?: string},
): FormItemFields<Key> => ({key, panel, ...more})

/** The day on which something has happened: one to come is asked about before it is saved. */
export const dateRow = <Key extends string>(
  key: Key,
  title: string,
  day?: string,
  more?: MoreOf<GoodsFormItemType.date>,
) => row(GoodsFormItemType.date)(key, title, day, {paramValue: day ?? '', ...more})

/** A day by which, or from which on, something is to happen. */
export const plannedRow = <Key extends string>(
  key: Key,
  title: string,
  day?: string,
  more?: MoreOf<GoodsFormItemType.date>,
) => dateRow(key, title, day, {isPlanned: true, ...more})

/**
 * A record from the chooser that `dataKey` names, or from another screen (`chooseOn`); the one chosen so far by its id
 * and name. The row keeps the whole record as `chosen`.
 */
export const chooseRow = <Key extends string>(
  key: Key,
  title: string,
  chosen: Named,
  more?: MoreOf<GoodsFormItemType.choose>,
) => row(GoodsFormItemType.choose)(key, title, chosen.name, {paramValue: chosen.id ?? '', chosen, ...more})

/** What a row of several records holds: their names to be shown, their ids to be sent. */
export const joined = (chosen: readonly Named[]) => ({
  value: joinNames(chosen.map(({name}) => name)),
  paramValue: chosen.map(({id}) => id).join(','),
})

/** A few options side by side. */
export const quickRow = <Key extends string>(
  key: Key,
  title: string,
  chosen: unknown,
  quickChooseData: {id: unknown; title: string}[],
  more?: MoreOf<GoodsFormItemType.quickChoose>,
) => row(GoodsFormItemType.quickChoose)(key, title, '', {paramValue: chosen ?? '', quickChooseData, ...more})

/** A few options, in a list that opens beside the value. */
export const dropDownRow = <Key extends string>(
  key: Key,
  title: string,
  chosen: Named,
  quickChooseData: {id: unknown; title: string}[],
  more?: MoreOf<GoodsFormItemType.dropDown>,
) => row(GoodsFormItemType.dropDown)(key, title, chosen.name, {paramValue: chosen.id ?? '', quickChooseData, ...more})

export const switchRow = <Key extends string>(
  key: Key,
  title: string,
  isOn: boolean,
  more?: MoreOf<GoodsFormItemType.switch>,
) => row(GoodsFormItemType.switch)(key, title, '', {paramValue: isOn, ...more})
