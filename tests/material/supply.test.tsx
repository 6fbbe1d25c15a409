// @vitest-environment happy-dom
import {waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {MaterialType} from '@/core/enums'
import {textOfPage, touch} from '../shell/openScreens'
import {openWeek, walk} from '../shell/week'

test("a fabric's supplier, colour card and colour numbers are chosen one after another, and gone on with where one was", async () => {
  const week = await openWeek()
  const {books} = week
  const shown = (text: RegExp) => waitFor(() => expect(textOfPage()).toMatch(text))
  // Just the first id is kept: the card hangs on 甲布行, while 乙布行 exists to be switched to later.
  const [providerId] = ['甲布行', '乙布行'].map(name => books.save('provider', {mainBean: {name, typeId: 1}}).id)
  const card = books.save('dict', {mainBean: {typeId: 13001, codeName: '春卡', props: {providerId}}}).id
  // The card was saved without a codeValue, so the one it got is read back here: the colour number
  // names its card by that value, not by its id.
  const parentCode = books.find('dict', card).codeValue
  books.save('dict', {mainBean: {typeId: 13002, codeName: '1号红', parentCode}})
  const open = (steps: string) => walk(week, 'FabricDetailScreen', () => ({materialType: MaterialType.Fabric}), steps)

  await open('*色卡请选择')
  await shown(/请先选择供应商!/)
  await open('*色号请选择')
  await shown(/请先选择供应商和色卡!/)

  await open('*供应商请选择 > 甲布行 > 春卡 > 1号红 > 确认')
  await shown(/供应商 甲布行 .*色卡 春卡 .*色号 1个/)
  await touch('甲布行')
  await shown(/选择色号 甲布行 春卡 选色号.*1号红/)
  await touch('甲布行')
  await touch('乙布行')
  // A card belongs to one supplier, so changing the supplier must drop both the card and the
  // colour number picked under 甲布行.
  await shown(/选择色号 乙布行 选色卡 选色号/)
  expect(textOfPage()).toMatch(/色卡 请选择 .*色号 请选择/)
})
