/*
 * Lets the user tick providers and saves the whole set of ticked ids in one call. The list is
 * requested without the search text; searching only hides rows on the screen, and saving takes the
 * hidden ticked ones too.
 */
import {Card} from '@/component/basics/card'
import {TickCircle} from '@/component/basics/check-box'
import {Press} from '@/component/basics/press'
import {PrimaryButton} from '@/component/basics/primary-button'
import {SectionHeading} from '@/component/basics/section-heading'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {EmptyView} from '@/component/lists/empty-view'
import {PagedStore} from '@/component/lists/paged-store'
import {listScreen} from '@/component/screens/list-screen'
import {UserApi} from '@/core/api'
import {useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'

type ShopProvider = {id: number; name: string; checked?: boolean}

/** A search loads the list anew: what was ticked before stays. */
@store
export class RelationProviderListStore extends PagedStore<ShopProvider> {
  pageSize = 0
  /**
   * Holds only what the user has touched; for the rest the row's own checked applies.
   */
  private ticked = new Map<number, boolean>()

  constructor(private userApi: UserApi) {
    super()
  }
  protected request() {
    return this.userApi.findHfnProviderList({wrapper: true, pageSize: 0})
  }
  /**
   * An empty search text is contained in every name, so all rows are found then.
   */
  get found() {
    return this.source.filter(({name}) => name.includes(this.searchText))
  }
  /**
   * ?? lets a stored false win over checked: true, so a provider linked before can be unticked.
   */
  isTicked({id, checked}: ShopProvider) {
    return this.ticked.get(id) ?? !!checked
  }
  /**
   * Filters source, not found, or saving during a search would drop ticked providers that are out
   * of view. isTicked is passed detached and reads this.ticked, so it has to stay bound to the
   * store.
   */
  get chosen() {
    return this.source.filter(this.isTicked)
  }
  toggle(provider: ShopProvider) {
    this.ticked.set(provider.id, !this.isTicked(provider))
  }
  async save() {
    // None of them ticked would take all links away.
    if (!this.source.length) throw new Error('厂商还没有加载完成，请稍后再试')
    await this.userApi.saveProviderIds({providerIds: this.chosen.map(({id}) => id).join(',')})
  }
}

/** Whose orders the linked shop passes on to the factory. */
export const RelationProviderListScreen = listScreen(RelationProviderListStore, {
  title: '关联厂商',
  noun: '厂商',
  hasNoHome: true,
  placeholder: '输入厂商名称搜索',
  // The empty view is for a search without matches; it isn't shown while source itself is empty.
  head: ({store}) => (
    <>
      <SectionHeading title={`已选 ${store.chosen.length}`} />
      {store.source.length > 0 && !store.found.length && <EmptyView style={{paddingTop: 60}} />}
    </>
  ),
  row: (provider, {store}) =>
    store.found.includes(provider) && (
      <Card>
        <Press
          label={provider.name}
          onPress={() => store.toggle(provider)}
          style={{flexDirection: 'row', alignItems: 'center', gap: 10, padding: 12}}
        >
          <TickCircle isTicked={store.isTicked(provider)} />
          <Txt size={15}>{provider.name}</Txt>
        </Press>
      </Card>
    ),
  // The link to the shop is the general manager's.
  foot: ({store}) =>
    useGlobalData(UserStore).isGM && (
      <PrimaryButton title="保存" onPress={() => busy(store.save, {success: '保存成功'})} containerStyle={{flex: 1}} />
    ),
})
