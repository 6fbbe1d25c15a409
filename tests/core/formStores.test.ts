/*
 * Covers the two form stores: FormStore with a plain list of rows, and GoodsFormStore with rows
 * grouped in sections. Both build parameters or views from their rows and can tell whether
 * something changed since a snapshot, but they judge it differently: the first compares values,
 * the second also counts a row written with the same value. Edits mostly go through
 * updateItemPropsForKey, and some tests change an array in place to see whether that is noticed.
 */
import {autorun} from 'mobx'
import {beforeEach, describe, expect, test} from 'vitest'
import {
  type FormItem,
  type FormItemFields,
  FormStore,
  GoodsFormItemType,
  GoodsFormStore,
  getFormItem,
} from '@/component/forms/form-store'
import {store} from '@/core/store'

const {input} = GoodsFormItemType

@store
class ClientForm extends FormStore<'name' | 'mobile' | 'pictures'> {}

const rowOf = (fields: Partial<FormItemFields>) => getFormItem({key: 'x', title: '名称', ...fields} as FormItemFields)

/**
 * Puts the given row objects into the form themselves, so a test can go on watching them from
 * outside.
 */
function formOf(...rows: FormItem[]) {
  const form = new FormStore()
  form.mainItems = rows
  return form
}

describe('a list of rows', () => {
  // An object is the parameters expected, a string the message of the error. paramValue goes
  // before value, and 0 and false are real values, unlike empty text or an empty list. Blanks
  // don't satisfy a required row, and hiding a row doesn't lift the requirement.
  test.each<[string, Partial<FormItemFields>, object | string]>([
    ['the id of a choice goes before its name', {value: '面料厂', paramValue: 7}, {x: 7}],
    ['the text where there is no id', {value: 'abc', isRequired: true}, {x: 'abc'}],
    ['a value of 0', {value: 0, isRequired: true}, {x: 0}],
    ['a value of false', {value: false}, {x: false}],
    ['a switch that is off and shows nothing', {paramValue: false, value: ''}, {}],
    ['no value', {value: ''}, {}],
    ['no pictures', {value: []}, {}],
    ['a required row without a value', {value: '', isRequired: true}, '名称必填'],
    ['a required row of blanks', {value: '  ', isRequired: true}, '名称必填'],
    [
      'letters typed where a number belongs',
      {type: input, keyboardType: 'decimal-pad', value: 'abc'},
      '名称：请输入正确的数字',
    ],
    ['a hidden required row without a value', {hidden: true, isRequired: true}, '名称必填'],
  ])('sends %s', (_, fields, expected) => {
    const form = formOf(rowOf(fields))
    // params is a getter that throws when a row is not valid, so it is read inside a function.
    if (typeof expected === 'string') expect(() => form.params).toThrow(expected)
    else expect(form.params).toEqual(expected)
  })

  test('names only the first required row that is empty', () => {
    const form = formOf(...['名称', '电话'].map(title => rowOf({key: title, title, isRequired: true})))
    // The anchors matter: a message that also named the second row would fail.
    expect(() => form.params).toThrow(/^名称必填$/)
  })

  test('tells what was changed since the snapshot', () => {
    const form = new ClientForm()
    form.mainItems = [
      form.getFormItem({key: 'name', title: '名称', value: 'a'}),
      form.getFormItem({key: 'mobile', title: '电话', value: 3}),
      form.getFormItem({key: 'pictures', title: '图片', value: [{uri: '1'}]}),
    ]
    // Without a snapshot there is nothing to compare with, hence undefined rather than an empty
    // list.
    expect(form.changedItems).toBeUndefined()
    form.initialedAndCache()
    // Number 3 and text "3" count as the same value, so typing the same number again is no change.
    form.updateItemPropsForKey('mobile', {value: '3'})
    expect(form.changedItems).toBeUndefined()

    form.updateItemPropsForKey('name', {value: 'b'})
    expect(form.changedItems).toEqual([{key: 'name', title: '名称', value: 'b', value_cached: 'a'}])
    // The array is changed in place, so it is only noticed if the snapshot holds a copy of its
    // own. The empty update that follows passes no new value.
    form.itemPropsForKey<object[]>('pictures', 'value')?.push({uri: '2'})
    form.updateItemPropsForKey('pictures', {})
    // The name and the pictures differ now; the phone number still doesn't.
    expect(form.changedItems).toHaveLength(2)

    // A new snapshot makes the present values the ones to compare with.
    form.initialedAndCache()
    expect(form.changedItems).toBeUndefined()
  })

  test('redraws who shows a row, and lets one row show another', () => {
    const [kind, shop] = [rowOf({key: 'kind'}), rowOf({key: 'shop', hidden: true})]
    const form = formOf(kind, shop)
    const drawn: string[][] = []
    // autorun runs again when something it read changes, as a screen would. Reading enabledSource
    // also makes it depend on which rows are hidden.
    const stop = autorun(() => drawn.push(form.enabledSource.map(({key, value}) => `${key} ${value}`)))
    const heard: string[] = []
    form.handleValueChange = ({key}) => {
      heard.push(key)
      // This update calls the handler again, this time for "shop". The check on the key keeps it
      // from going round without end.
      if (key === 'kind') form.updateItemPropsForKey('shop', {hidden: false})
    }
    form.updateItemPropsForKey('kind', {value: 'on'})
    // An unknown key neither creates a row nor reaches the handler.
    form.updateItemPropsForKey('missing', {value: 'on'})
    stop()
    expect(drawn.at(-1)).toEqual(['kind on', 'shop undefined'])
    expect(heard).toEqual(['kind', 'shop'])
    expect(form.itemForKey('missing')).toBeUndefined()
    expect(kind.value, 'the table that the form was given holds the edits').toBe('on')
  })
})

type StyleRow = 'code' | 'color' | 'remark' | 'fabric'

/**
 * The rows are listed out of group order, and group 3 holds only a hidden one, so sorting and
 * hiding can be told apart in the result.
 */
@store
class StyleForm extends GoodsFormStore<StyleRow> {
  protected rows(): FormItemFields<StyleRow>[] {
    return [
      {key: 'code', group: '2', value: 'A1'},
      {key: 'color', group: '1', value: '红', paramValue: 5},
      {key: 'remark', group: '2', hidden: true},
      {key: 'fabric', group: '3', hidden: true, addtionValue: [1]},
    ]
  }
  protected write() {
    // No test here saves, and a write that did happen would reject instead of passing for a
    // success.
    return Promise.reject(new Error('nothing is saved here'))
  }
}

describe('rows in sections', () => {
  let form: StyleForm
  beforeEach(async () => {
    form = new StyleForm()
    // The rows are read right after this, so opening has to be finished first.
    await form.open()
  })

  test('stand in the order of their groups, without the hidden ones', () => {
    const shown = () => form.sections.map(({groupName, data}) => [groupName, ...data.map(({key}) => key)])
    // Group 1 comes first although its row is listed second, and group 3 stays as a section
    // without rows.
    expect(shown()).toEqual([['1', 'color'], ['2', 'code'], ['3']])
    form.updateItemPropsForKey('remark', {hidden: false})
    expect(shown()[1]).toEqual(['2', 'code', 'remark'])
  })

  // Writing "A1" over "A1" counts, and so does a push into the fabric's array with no update call
  // after it.
  test.each<[string, (form: StyleForm) => void, boolean]>([
    ['nothing', () => {}, false],
    [
      'a row that was written, with the same value too',
      form => form.updateItemPropsForKey('code', {value: 'A1'}),
      true,
    ],
    ['a choice that was cleared', form => form.resetItemForKey('color'), true],
    ['a fabric more', form => form.itemPropsForKey<number[]>('fabric', 'addtionValue')?.push(2), true],
  ])('count as changed after %s', (_, change, expected) => {
    change(form)
    expect(form.propertyHasChanged).toBe(expected)
    // Takes the present rows as the new starting point, so nothing counts as changed until the
    // next edit.
    form.handleCatchRowsMap()
    expect(form.propertyHasChanged).toBe(false)
  })

  test('a cleared choice keeps neither name nor id', () => {
    form.resetItemForKey('color')
    // The group has to survive the reset, or the row would lose its section.
    expect(form.rowsMap.get('color')).toMatchObject({value: '', paramValue: undefined, group: '1'})
  })
})
