// @vitest-environment happy-dom
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {ClassTreeStore} from '@/component/choosers/class-tree-view'
import {container} from '@/core/inject'
import {answerRequests} from './answers'

/**
 * Loads a tree of categories from stubbed answers and reads it back in two forms: source holds the
 * tree, filterSource the flat matches of a search.
 */
let store: ClassTreeStore
beforeEach(() => {
  store = container.resolve(ClassTreeStore)
})
afterEach(() => {
  vi.unstubAllGlobals()
})

/**
 * Three levels deep on one side and a bare leaf on the other. 衬衫 is the one title without 衣, so a
 * search for that must skip it.
 */
const options = [
  {
    code: 1,
    value: '上衣',
    items: [
      {code: 11, value: '长衣', items: [{code: 111, value: '风衣'}]},
      {code: 12, value: '衬衫'},
    ],
  },
  {code: 2, value: '毛衣'},
]

test('a search lists matches of every level, parents before their children', async () => {
  answerRequests(() => ({options}))
  await store.fetchData()
  // Without a search text there are no matches, rather than all categories.
  expect(store.filterSource).toEqual([])
  store.setSearchToken('衣')
  // The parent is the path from the top, joined by slashes, and undefined at the top level. A
  // branch is finished before the next begins, so 风衣 comes ahead of 毛衣.
  expect(store.filterSource.map(({title, parent}) => [title, parent])).toEqual([
    ['上衣', undefined],
    ['长衣', '上衣'],
    ['风衣', '上衣 / 长衣'],
    ['毛衣', undefined],
  ])
})

test('an answer without categories leaves the tree as it was', async () => {
  // The handler reads this variable at each request, so assigning it changes the next answer.
  let data: object = {options}
  answerRequests(() => data)
  await store.fetchData()
  data = {}
  await store.fetchData()
  expect(store.source.map(({title}) => title)).toEqual(['上衣', '毛衣'])
})
