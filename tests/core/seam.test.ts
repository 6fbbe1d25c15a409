import {expect, test} from 'vitest'
import {inputRow} from '@/component/forms/form-store'
import type {BillRowConfig} from '@/component/lists/bill-list-item-view'
import type {PagedStore} from '@/component/lists/paged-store'
import {chooseRow, filterOf, isDisabledRow, oneOfRow} from '@/component/lists/search-filter-store'
import {EditStore, type SaveRequest} from '@/component/screens/edit-screen'
import type {Drawn} from '@/component/screens/screen'
import {type Answered, ClientApi} from '@/core/api'

type Client = Answered<'client'>

abstract class ClientStore extends EditStore<keyof Client, Client> {
  protected rows(client?: Client) {
    // @ts-expect-error a misspelt field of the record
    inputRow('name', '名称', client?.nmae)
    // @ts-expect-error a misspelt caption
    inputRow('name', '名称', client?.qzCaption?.levle)
    return [inputRow('name', '名称', client?.name)]
  }
  protected abstract write(request: SaveRequest): Promise<any>
}

abstract class MisspeltStore extends ClientStore {
  // @ts-expect-error a row that the record has no field for
  protected rows() {
    return [inputRow('nmae', '名称')]
  }
}

const slips = (api: ClientApi, count: number): unknown[] => [
  // @ts-expect-error a filter that the list doesn't have
  () => api.fetchClientList({levle: 1}),
  () => {
    // @ts-expect-error a filter of rows that the record doesn't have
    const filter: PagedStore<Client>['filterStore'] = filterOf(() => [isDisabledRow(), oneOfRow('levle', '等级', [])])
    return filter
  },
  // @ts-expect-error a kind of record that no chooser offers
  () => chooseRow('clientId', '客户', 'cleint'),
  // @ts-expect-error a card's line that reads what isn't there
  (): BillRowConfig<Client> => ({type: 'normal', key: 'qzCaption.levle'}),
  // @ts-expect-error the 0 would be drawn as a bare text
  (): Drawn => count && null,
]

test('a slip between app and server doesn’t compile', async () => {
  // The compiler does the work: it complains where one of these lines is right.
  expect(slips(new ClientApi(), 0)).toHaveLength(5)
  expect(MisspeltStore.prototype).toBeInstanceOf(ClientStore)
})
