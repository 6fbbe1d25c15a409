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

  // A tap in another group leaves the chosen one, and a second tap undoes the first.
  const children = {...group, id: '0'}
  for (const _tap of [1, 2]) if (small) store.toggle(children, small)
  expect(store.selectedItem).toEqual({...result, data: [{data: ['S', 'L'], value: [codes[0], codes[2]]}]})

  // Opened again, it begins with what the caller has.
  const again = container.resolve(ChooseSizeStore)
  await again.load({selectedGroupId: result.id, selectedIds: codes.toReversed().slice(0, 2)})
  expect(again.selectedItem).toEqual({...result, data: [{data: ['M', 'L'], value: codes.slice(1)}]})

  // What a style has stays, though the group was disabled and has lost a size, and another was disabled.
  await api.saveDictGroup({
    jsonParam: {mainBean: {id: result.id, groupName: '成人', typeId: '605'}, details: [details[0], details[2]]},
  })
  await api.disableDict({id: codes[2]})
  const chosen = ['S', 'M', 'L'].map((name, i) => ({id: codes[i] ?? '', name}))
  for (const isDisabled of [false, true]) {
    if (isDisabled) await api.disableDictGroup({id: result.id})
    const opened = container.resolve(ChooseSizeStore)
    await opened.load({selectedGroupId: result.id, selectedIds: codes, chosen})
    expect(opened.selectedItem).toEqual({...result, data: [{data: ['S', 'M', 'L'], value: codes}]})
  }
  // Nobody chooses them anew.
  const other = container.resolve(ChooseSizeStore)
  await other.load({})
  expect(other.source).toEqual([])
  await api.enableDictGroup({id: result.id})
  await other.load({})
  if (other.source[0]) other.selectGroup(other.source[0])
  expect(other.selectedItem.data[0]?.data).toEqual(['S'])

  // A group that was missed is chosen once it is there, also under another name than the one that was looked for.
  other.setSearchToken('童装')
  const missed = {mainBean: {groupName: '儿童', typeId: '605'}, details: [details[0]]}
  await other.chooseAdded((await api.saveDictGroup({jsonParam: missed})).data.val)
  expect(other.selectedItem.name).toBe('儿童')
})
