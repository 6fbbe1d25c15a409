// @vitest-environment happy-dom
import {configure, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {beforeEach, expect, test, vi} from 'vitest'
import {ColorCardDetailScreen, ColorCardManageScreen, openColorNumber} from '@/basedata/color-card'
import {hexOf, spotOf} from '@/component/forms/color-wheel/spot'
import type {ScreenNavigation} from '@/component/screens/screen'
import {DictApi, DwxxApi} from '@/core/api'
import {container} from '@/core/inject'
import {ProviderListScreen} from '@/partner/provider'
import {openPhone, openScreens, type Phone, press} from '../shell/openScreens'

// A form goes on when its message has had its second.
configure({asyncUtilTimeout: 3000})

let app: Phone
let navigation: ScreenNavigation

beforeEach(async () => {
  app = await openPhone()
  navigation = openScreens({ColorCardManageScreen, ColorCardDetailScreen, ProviderListScreen})
})

const type = async (label: string, value: string) =>
  fireEvent.change(await screen.findByLabelText(label), {target: {value}})
const textIn = (label: string) => (screen.getByLabelText(label) as HTMLInputElement).value
const colorsUnder = (title: string) =>
  within(screen.getByRole('group', {name: title}))
    .queryAllByRole('button', {name: /^(删除|添加)/})
    .map(button => button.getAttribute('aria-label')?.slice(2))
const steps = (slider: string, key: string, times: number) => {
  for (let i = 0; i < times; i++) fireEvent.keyDown(screen.getByRole('slider', {name: slider}), {key})
}
const refused = async (message: string) => {
  await screen.findByText(message)
  await press('确定')
  await waitFor(() => expect(screen.queryByText(message)).toBeNull())
}

async function newCard(codeName = '32支精梳棉') {
  const supplier = await container.resolve(DwxxApi).updateProvider({jsonParam: {name: '锦绣纺织', typeId: 1}})
  const card = {typeId: 13001, codeName, props: {providerId: supplier.data.val}}
  const {data} = await container.resolve(DictApi).updateDict({jsonParam: card})
  return {id: data.val, codeValue: data.codeValue, codeName, flag: 1}
}

test('a card is entered for a supplier of fabrics; the form is then ready for the next one', async () => {
  for (const [name, typeId] of [
    ['锦绣纺织', 1],
    ['华美拉链', 2],
  ])
    await container.resolve(DwxxApi).updateProvider({jsonParam: {name, typeId}})
  navigation.push('ColorCardManageScreen')
  await press('新增色卡')
  await screen.findByLabelText('色卡名称')
  expect(screen.queryByText('+添加颜色')).toBeNull()
  await press('保存')
  await refused('色卡名称必填')
  await type('色卡名称', '32支精梳棉')
  await press('保存')
  await refused('色卡供应商必填')
  await press(/供应商/)
  const supplier = await screen.findByText('锦绣纺织')
  expect(screen.queryByText('华美拉链')).toBeNull()
  fireEvent.click(supplier)
  await press('保存')
  await waitFor(() => expect(textIn('色卡名称')).toBe(''))
  await press('返回')
  await screen.findByText('色卡名称： 32支精梳棉')
  await screen.findByText('厂商名称：锦绣纺织')
})

test('the colours of a card are kept at once, and leave what is typed in its form', async () => {
  const dictItem = await newCard()
  async function hexColors() {
    const {data} = await container.resolve(DictApi).fetchColorCardDetail({codeValue: dictItem.codeValue})
    return data.details.map(({props}) => props)
  }
  navigation.push('ColorCardDetailScreen', {dictItem})
  await type('色卡名称', '改到一半')
  await press('+添加颜色')
  await type('颜色代码', 'A01')
  await press('确认添加')
  await refused('请选择颜色')
  // White is one like any other.
  steps('颜色', 'ArrowRight', 1)
  steps('颜色', 'ArrowLeft', 1)
  await press('确认添加')
  await waitFor(() => expect(colorsUnder('已选颜色')).toEqual(['A01']))
  expect(await hexColors()).toEqual(['{"hexColor":"#ffffff"}'])

  await press('A01')
  await type('颜色代码', '')
  steps('颜色', 'ArrowRight', 20)
  await press('确认添加')
  await refused('请输入颜色代码')
  await type('颜色代码', 'A01')
  await press('确认添加')
  await waitFor(async () => expect(await hexColors()).toEqual(['{"hexColor":"#ff0000"}']))
  await press('删除A01')
  await waitFor(() => expect(colorsUnder('所有颜色')).toEqual(['A01']))
  expect(textIn('色卡名称')).toBe('改到一半')

  await press('返回')
  await screen.findByText('有数据没有保存，是否返回')
  await press('返回')
  await waitFor(() => expect(screen.queryByLabelText('色卡名称')).toBeNull())
  navigation.push('ColorCardDetailScreen', {dictItem})
  await waitFor(() => expect(colorsUnder('所有颜色')).toEqual(['A01']))
  expect(textIn('色卡名称')).toBe('32支精梳棉')
})

test('the list shows enabled cards first; one that is disabled leaves it', async () => {
  await newCard()
  navigation.push('ColorCardManageScreen')
  await screen.findByText(/32支精梳棉/)
  await press('更多操作')
  fireEvent.click(await screen.findByRole('menuitem', {name: '停用'}))
  await press('确定')
  await waitFor(() => expect(screen.queryByText(/32支精梳棉/)).toBeNull())
  await press('筛选')
  fireEvent.click(await screen.findByText('是'))
  await press('确定')
  await screen.findByText(/32支精梳棉/)
  await screen.findByText('已停用')
})

test('a chooser of cards hears of the new one, which belongs to its own supplier', async () => {
  const {id} = await newCard('旧卡')
  const [supplier] = (await container.resolve(DwxxApi).fetchProviderList({})).data.rows
  const handler = vi.fn()
  const quickAddHandler = {handler, providerInfo: {id: supplier.id, name: supplier.name}}
  navigation.push('ColorCardDetailScreen', {quickAddHandler})
  await screen.findByLabelText('色卡名称')
  expect(screen.queryByText('供应商')).toBeNull()
  await press('返回')
  await waitFor(() => expect(handler.mock.calls).toEqual([[]]))

  navigation.push('ColorCardDetailScreen', {quickAddHandler})
  await type('色卡名称', '新卡')
  await press('保存')
  await waitFor(() => expect(handler).toHaveBeenCalledTimes(2))
  const {rows} = (await container.resolve(DictApi).fetchColorCardList({providerId: supplier.id})).data
  const added = rows.find(card => card.id !== id)
  expect(handler.mock.lastCall).toEqual([{id: added?.id, codeValue: added?.codeValue, name: '新卡'}])
})

test('a colour that is added for a fabric belongs to the fabric too, or is not there at all', async () => {
  const {codeValue: colorCardId} = await newCard()
  const {books} = app
  const fabric = books.save('fabric', {mainBean: {code: 'WY32', name: '毛圈布'}})
  const confirmHandler = vi.fn()
  const add = async (fabricId: number, code: string) => {
    openColorNumber({colorCardId, fabricId, confirmHandler})
    await type('颜色代码', code)
    steps('颜色', 'ArrowRight', 20)
    steps('明暗', 'ArrowLeft', 20)
    await press('确认添加')
  }
  const fabricColors = () => books.lines('fabric', 'details', fabric.id).map(({colorId}) => colorId)
  for (const code of ['103#黑', '104#黑']) {
    await add(fabric.id, code)
    await waitFor(() =>
      expect(confirmHandler).toHaveBeenLastCalledWith('#000000', expect.objectContaining({codeName: code})),
    )
    await waitFor(() => expect(screen.queryByRole('dialog')).toBeNull())
  }
  const numbers = () => books.where('dict', {typeId: '13002'})
  expect(numbers()).toMatchObject([{parentCode: colorCardId}, {parentCode: colorCardId}])
  expect(fabricColors()).toEqual(numbers().map(({id}) => id))
  await add(999, '105#黑')
  await refused('面料不存在')
  expect(numbers()).toHaveLength(2)
})

test('two suppliers may call their cards the same; a search finds them by the supplier', async () => {
  const {books} = app
  const card = (name: string) => {
    const providerId = books.save('provider', {mainBean: {name, typeId: 1}}).id
    const mainBean = {typeId: 13001, codeName: '标准色卡', props: {providerId}}
    books.save('dict', {mainBean})
    expect(() => books.save('dict', {mainBean})).toThrow('已存在')
  }
  for (const name of ['锦绣纺织', '佳禾布行']) card(name)
  const {data} = await container.resolve(DictApi).fetchColorCardList({searchToken: '佳禾', wrapper: 'true'})
  expect(data.rows).toMatchObject([{codeName: '标准色卡', qzCaption: {providerId: '佳禾布行'}}])
})

test('colours stand at their place on the wheel', () => {
  // Hue in degrees, saturation and value in percent, as published for the named colours.
  const named: [hex: string, hue: number, saturation: number, value: number][] = [
    ['#ff0000', 0, 100, 100],
    ['#ffff00', 60, 100, 100],
    ['#008000', 120, 100, 50.2],
    ['#00ffff', 180, 100, 100],
    ['#000080', 240, 100, 50.2],
    ['#ff00ff', 300, 100, 100],
    ['#cd5c5c', 0, 55.1, 80.4],
    ['#c0c0c0', 0, 0, 75.3],
    ['#000000', 0, 0, 0],
  ]
  for (const [hex, hue, saturation, value] of named) {
    const {x, y, light} = spotOf(hex)
    const degrees = (Math.atan2(y, x) * 180) / Math.PI
    expect((degrees + 360) % 360, hex).toBeCloseTo(hue, 0)
    expect(
      [Math.hypot(x, y) * 100, light * 100].map(share => share.toFixed(1)),
      hex,
    ).toEqual([saturation.toFixed(1), value.toFixed(1)])
    expect(hexOf({x, y, light})).toBe(hex)
  }
})
