// @vitest-environment happy-dom
import {expect, test} from 'vitest'
import {ChooseSizeStore} from '@/basedata/size-group/chooseSizeStore'
import {DictApi} from '@/core/api'
import {container} from '@/core/inject'
import {appWithServer} from '../shell/appWithServer'

test('a size group is handed over with the sizes that are left of it, in its order', async () => {
  await appWithServer().signIn()
  const api = container.resolve(DictApi)
  const codes: string[] = []
  for (const codeName of ['S', 'M', 'L'])
    codes.push((await api.updateDict({jsonParam: {typeId: 605, codeName}})).data.codeValue)
  const details = codes.map(codeValue => ({codeValue}))
  const {data} = await api.saveDictGroup({jsonParam: {mainBean: {groupName: '成人', typeId: '605'}, details}})

  const store = container.resolve(ChooseSizeStore)
  await store.load({})
  expect(() => store.selectedItem).toThrow('请选择尺码组')
  const [group] = store.source
  if (!group) throw new Error('no group')
  store.selectGroup(group)
  const [small, medium] = group.members
  // What is ticked again comes last, but is handed over at its place.
  for (const size of [small, medium, small]) if (size) store.toggle(group, size)
  const result = {id: String(data.val), name: '成人'}
  expect(store.selectedItem).toEqual({...result, data: [{data: ['S', 'L'], value: [codes[0], codes[2]]}]})

  // A size of another group drops none of this one in silence: that group is the chosen one then.
  const children = {...group, id: '0'}
  if (small) store.toggle(children, small)
  expect([store.selectGroupId, store.selectedIds]).toEqual(['0', [codes[0]]])

  // A load brings back what the caller had.
  await store.load({selectedGroupId: result.id, selectedIds: codes.toReversed().slice(0, 2)})
  expect(store.selectedItem).toEqual({...result, data: [{data: ['M', 'L'], value: codes.slice(1)}]})
  await api.disableDictGroup({id: result.id})
  await store.load({selectedGroupId: result.id, selectedIds: codes})
  expect(() => store.selectedItem).toThrow('请选择尺码组')
})
