// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {MaterialType} from '@/core/enums'
import {container} from '@/core/inject'
import {MaterialDetailStore} from '@/material/material-detail/materialDetailStore'
import {openPhone} from '../shell/openScreens'

const choose = (
  form: MaterialDetailStore,
  key: Parameters<MaterialDetailStore['itemForKey']>[0],
  id: unknown,
  name = 'x',
) => form.updateItemPropsForKey(key, {value: name, paramValue: id})

test('an accessory has each specification in each colour, at one price, and keeps its SKUs', async () => {
  const {books} = await openPhone()
  const entry = (typeId: string, codeName: string) => books.save('dict', {mainBean: {typeId, codeName}}).id
  const [small, big] = [entry('13009', '15mm'), entry('13009', '20mm')]
  const [black, white] = [entry('13014', '黑'), entry('13014', '白')]
  const unit = entry('13004', '打')
  const providerId = books.save('provider', {mainBean: {name: '纽扣厂', typeId: 2}}).id

  const form = container.resolve(MaterialDetailStore)
  form.setUp(MaterialType.Accessories)
  await form.open({})
  form.updateItemPropsForKey('name', {value: '纽扣', paramValue: '纽扣'})
  choose(form, 'spec1Ids', `${small},${big}`, '15mm,20mm')
  choose(form, 'spec2Ids', String(black), '黑')
  choose(form, 'numUnitIds', unit)
  await expect(form.save()).rejects.toThrow('供应商必填')
  choose(form, 'provider', providerId)
  form.setPrices(form.specs.map((spec, place) => ({...spec, price: String(place + 0.5)})))
  const {data} = await form.save()
  const skus = () => books.lines('accessories', 'details', data.val ?? data.id)
  const before = skus()
  expect(before.map(({spec1Id, price}) => [spec1Id, price])).toEqual([
    [small, 5000],
    [big, 15_000],
  ])

  const again = container.resolve(MaterialDetailStore)
  again.setUp(MaterialType.Accessories)
  await again.open({id: data.val ?? data.id})
  expect(again.hasChanged).toBe(false)
  choose(again, 'spec2Ids', `${black},${white}`, '黑,白')
  await again.save()
  expect(skus().map(({price}) => price)).toEqual([5000, 15_000, 5000, 15_000])
  expect(skus().map(({id}) => id)).toEqual(expect.arrayContaining(before.map(({id}) => id)))
})
