// @vitest-environment happy-dom
import fc from 'fast-check'
import {expect, test, vi} from 'vitest'
import {MaterialType} from '@/core/enums'
import {EventTypes, emitter} from '@/core/events'
import {container} from '@/core/inject'
import {FabricInvStore, sortSource} from '@/material/material-list/materialListStore'
import {openPhone} from '../shell/openScreens'

const byCode = sortSource.findIndex(({orderBy}) => orderBy === 'code')

/** Requests arrive late or at once; their answers come when the test lets them go, or never. */
function slowNetwork() {
  // The fetch in place at this moment is kept, both to pass requests on and to put it back at the
  // end.
  const server = fetch
  const held: ((isLost: boolean) => void)[] = []
  const hold = () => new Promise<boolean>(resolve => held.push(resolve))
  const lose = () => {
    throw new TypeError('Failed to fetch')
  }
  vi.stubGlobal('fetch', async (...request: Parameters<typeof fetch>) => {
    // With an odd number of requests held, a new one waits before it reaches the server, otherwise
    // it goes through at once. Lost here, it has changed nothing; lost after the answer, the
    // server has done the work and the phone does not know.
    if (held.length % 2 && (await hold())) lose()
    const answer = await server(...request)
    if (await hold()) lose()
    return answer
  })
  const turn = () => new Promise(resolve => setImmediate(resolve))
  return {
    async letGo(place: number, isLost = false) {
      // The place is taken modulo the number held, so with 3 held, 7 frees the one at 1. With none
      // held nothing happens.
      held.splice(place % Math.max(1, held.length), 1)[0]?.(isLost)
      await turn()
    },
    async rest(works: Promise<unknown>[]) {
      let left = works.length
      for (const work of works) work.catch(() => {}).finally(() => left--)
      // One round is not enough: a freed request may be held again for its answer, and its work
      // may send further ones.
      while (left) {
        for (const go of held.splice(0)) go(false)
        await turn()
      }
    },
    end: () => vi.stubGlobal('fetch', server),
  }
}

test('at rest a list shows what a fresh one would, whatever others did and in whatever order answers came', async () => {
  const {books} = await openPhone()
  const colorId = books.save('dict', {mainBean: {typeId: '13002', codeName: '黑'}}).id
  let count = 0
  const ids: number[] = []
  const any = (place: number) => ids[place % ids.length] as number
  // The factor scatters the codes, so new and renamed fabrics land anywhere in the list sorted by
  // code. Place 3 gives F00023757, and the running count that callers append keeps each code
  // unique.
  const code = (place: number) => `F${String(place * 7919).padStart(8, '0')}`
  const add = (place: number) => {
    const mainBean = {code: code(place) + count++, name: `面料${count}`, typeId: 1}
    ids.push(books.save('fabric', {mainBean, details: [{colorId}]}).id)
  }
  const openList = () => {
    const list = container.resolve(FabricInvStore)
    list.setUp(MaterialType.Fabric, 'manage')
    list.filterStore.layOutAnew()
    list.setSort(byCode)
    return list
  }
  for (let place = 0; place < 50; place++) add(place)

  // go stands here three times, so that answers come through more often than they are lost.
  const steps = [
    'add',
    'rename',
    'disable',
    'enable',
    'more',
    'again',
    'mine',
    'filter',
    'go',
    'go',
    'go',
    'lose',
  ] as const
  const step = fc.tuple(fc.constantFrom(...steps), fc.nat(200))
  await fc.assert(
    fc.asyncProperty(fc.array(step, {minLength: 5, maxLength: 40}), async todo => {
      const list = openList()
      await list.fetchData()
      const network = slowNetwork()
      const works: Promise<unknown>[] = []
      // Work is begun but not awaited, so that steps overlap. Failures are swallowed because lost
      // requests are part of the game.
      const begin = (work: Promise<unknown>) => void works.push(work.catch(() => {}))
      const heard = emitter.addListener(EventTypes.PerhapsOutdatedEvent, () => begin(list.refresh()))
      const others = {
        add,
        rename: (place: number) =>
          books.save('fabric', {mainBean: {id: any(place), code: code(place) + count++}}, {keepsAll: true}),
        disable: (place: number) => books.setFlag('fabric', any(place), 0),
        enable: (place: number) => books.setFlag('fabric', any(place), 1),
        more: () => begin(list.fetchData(false)),
        again: () => begin(list.refresh()),
        filter: () => begin(list.fetchData()),
        go: (place: number) => network.letGo(place),
        lose: (place: number) => network.letGo(place, true),
        mine(place: number) {
          list.beginBatch(0)
          const row = list.source[place % Math.max(1, list.source.length)]
          if (row) list.toggle(row.id)
          // An odd place also sends the batch off, an even one leaves the selection standing.
          if (row && place % 2) begin(list.batchToggleStatus())
        },
      }
      for (const [what, place] of todo) await others[what](place)
      // A search text that was typed but not sent must survive the refreshes without narrowing the
      // list.
      list.setSearchText('还没输完')
      const {selectIds} = list
      await network.rest(works)
      // The phone is taken up.
      await network.rest([list.refresh()])
      heard.remove()
      // The fresh list has to ask the server directly; with the slow network still in place its
      // requests would be held for ever.
      network.end()

      const fresh = openList()
      await fresh.fetchData()
      await fresh.fetchRest()
      expect(list.source.length).toBeGreaterThanOrEqual(Math.min(20, fresh.source.length))
      // The old list may have loaded fewer pages, so it is compared with the beginning of the
      // complete one, but it must hold at least 20 rows or all there are.
      expect(list.source).toEqual(fresh.source.slice(0, list.source.length))
      expect(list).toMatchObject({total: fresh.total, isOutdated: false, searchText: '还没输完'})
      if (list.isBatchOper) expect(list.selectIds).toEqual(selectIds)
    }),
    {numRuns: 60},
  )
})
