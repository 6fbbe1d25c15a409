/*
 * Links the factory to one account set of the shop edition, then takes over its styles and offers
 * its shops and providers. The link is a single `shopLink` record. It holds the numbers by which
 * `accountOf` looks the account up anew at each use, so shops, styles and providers are not read
 * from the record. A link has to be made before styles can be copied or providers saved.
 */
import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {styleNumbered} from '../../kinds/material/style'
import {accountSetsOf} from '../../played/shopEdition'
import {anyFunction, generalManager, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import type {RecordOf} from '../../store/kind'
import {Refusal} from '../../store/refusal'
import {entryNamed} from '../basedata/entries'

const {matCode} = permissionMap.workbench.basic

export const linkOf = (books: Books): RecordOf<'shopLink'> | undefined => books.where('shopLink', {})[0]

/** Nobody but the played shops of an example factory answers yet. */
function setsOf({house}: Books, customerNo?: string | null) {
  // Whatever looks an account up passes here, so it is refused where the house doesn't play, even
  // if a link is stored.
  if (!house.plays) throw new Refusal('没有连接到禾帆，绑定和门店暂时不能使用')
  return accountSetsOf(customerNo ?? '')
}

const accountOf = (books: Books, link?: {bizSn: string | null; bizUnitId: string | null}) =>
  setsOf(books, link?.bizSn).find(({id}) => id === link?.bizUnitId)

/**
 * For callers that can't go on without an account. The provider lists use `accountOf` instead and
 * answer an empty list.
 */
function linkedAccount(books: Books) {
  const account = accountOf(books, linkOf(books))
  if (!account) throw new Refusal('尚未绑定禾帆，请总经理在“我的-绑定禾帆”中绑定')
  return account
}

/** A shop of the linked account set, as a transfer names it. */
export function shopFor(books: Books, shopId: string) {
  const shop = linkedAccount(books).shops.find(({id}) => id === shopId)
  if (!shop) throw new Refusal('没有这个门店，请重新选择')
  return {remoteInvId: shop.id, remoteInvName: shop.name}
}

const listed = <T>(rows: T[]) => ({rows, total: rows.length})
/**
 * Splitting an empty text would give one empty id, so it is caught first.
 */
const idsIn = (text?: string | null) => new Set(text ? text.split(',') : [])

/** Colours, sizes and styles that the factory doesn't have yet. What it has under the same code stays its own. */
function copyStyles(books: Books) {
  const named = (typeId: DictCodes, names: string[]) =>
    names.map(codeName => entryNamed(books, {typeId, codeName})).join(',')
  for (const {colors, sizes, ...style} of linkedAccount(books).styles) {
    // Skipped before its colours and sizes are looked up, so a style that stays as it is adds no
    // entries. Copying again brings just the styles that are new.
    if (styleNumbered(books, style.code)) continue
    const [spec1Ids, spec2Ids] = [named(DictCodes.Color, colors), named(DictCodes.Size, sizes)]
    const spec2GroupId = sizeGroupOf(books, spec2Ids.split(','), style.code)
    books.save('style', {mainBean: {...style, spec1Ids, spec2Ids, spec2GroupId, srcType: 1}})
  }
}

/** A style's sizes are chosen within a group: one that has them all, or a new one named after the style. */
function sizeGroupOf(books: Books, ids: string[], code: string): number {
  const groups = books.where('dictGroup', {typeId: DictCodes.Size})
  // Ids arrive as text, so the code values are turned into text before they are compared.
  const holdsAll = (groupId: number) => {
    const own = new Set(books.lines('dictGroup', 'details', groupId).map(line => String(line.codeValue)))
    return ids.every(id => own.has(id))
  }
  const groupName = `${code}尺码`
  // For sizes 5 and 6 an active group of 4, 5 and 6 will do. Failing that, a group that already
  // bears the new name is taken whatever its flag, so no second one of that name is made.
  const known = groups.find(group => group.flag === 1 && holdsAll(group.id)) ?? books.where('dictGroup', {groupName})[0]
  if (known) return known.id
  const details = ids.map(codeValue => ({codeValue}))
  return books.save('dictGroup', {mainBean: {groupName, typeId: DictCodes.Size}, details}).id
}

/** The family's shop edition: one account set can be linked, to take its styles over and to send goods to its shops. */
export const shopLinkOperations = {
  'qz-fact-erp-findHfnAccountSet': {
    right: generalManager,
    // Shops, styles and providers of the sets are not sent along; the choice needs just id and
    // name.
    run: (sent, books) => listed(setsOf(books, sent.text('bizSn')).map(({id, name}) => ({id, name}))),
  },
  'qz-fact-erp-client-link-list-for-defaultClient': {
    right: generalManager,
    run(_sent, books) {
      const link = linkOf(books)
      // At most one row, with the numbers of the link packed into `linkProps` as JSON text.
      if (!link) return listed([])
      const {id, clientPhone, bizSn, bizUnitId, bizUnitName} = link
      return listed([{id, clientPhone, linkProps: JSON.stringify({bizSn, bizUnitId, bizUnitName})}])
    },
  },
  'qz-fact-erp-client-link-to-hfn': {
    right: generalManager,
    run(sent, books) {
      const [bizSn, bizUnitId, clientPhone] = [sent.text('bizSn'), sent.text('bizUnitId'), sent.text('clientPhone')]
      // Looked up by what was sent, so a link can't be made to a set that the number doesn't have.
      // The name saved below is the account's own.
      const account = accountOf(books, {bizSn, bizUnitId})
      if (!account) throw new Refusal('这个禾帆编号下没有该账套，请重新选择')
      const old = linkOf(books)
      // A lost answer and another press ask for the same link again.
      if (old && (old.bizSn !== bizSn || old.bizUnitId !== bizUnitId))
        throw new Refusal(`已绑定禾帆“${old.bizUnitName}”，不能更改`, 'exists')
      // With the old id the same link asked for again updates its record, the phone included, and
      // makes no second one.
      return books.save('shopLink', {mainBean: {id: old?.id, bizSn, bizUnitId, bizUnitName: account.name, clientPhone}})
    },
  },
  'qz-fact-erp-sync-from-defaultClient': {
    right: generalManager,
    run(_sent, books) {
      // The copying comes first: if it fails, the flag isn't set. It also refuses without a linked
      // account, so a link exists when the next line asks for its id.
      copyStyles(books)
      books.change('shopLink', linkOf(books)?.id ?? 0, {isSynced: 1})
    },
  },
  'qz-fact-erp-findHfnShopList': {
    right: anyFunction,
    run: (_sent, books) => listed(linkedAccount(books).shops),
  },
  'qz-fact-erp-hfn-link-pushSpuToHfn': {
    right: [matCode.add, matCode.update],
    run(sent, books) {
      const {code, name} = books.find('style', sent.id('spuId'))
      const title = `款号${code ?? ''} ${name}`
      // The style is not changed; a message to the linked account goes into the outbox.
      books.house.outbox.add({kind: '分享', title, to: linkedAccount(books).name, text: '同步到禾帆'})
    },
  },
  'qz-fact-erp-findHfnProviderList': {
    right: anyFunction,
    run(_sent, books) {
      const chosen = idsIn(linkOf(books)?.providerIds)
      // All providers of the account are answered, the chosen ones ticked. The next operation
      // answers the chosen ones alone.
      const providers = accountOf(books, linkOf(books))?.providers ?? []
      return listed(providers.map(provider => ({...provider, checked: chosen.has(String(provider.id))})))
    },
  },
  'qz-fact-erp-link-hfn-pur-order-provider-list': {
    right: anyFunction,
    run(_sent, books) {
      const chosen = idsIn(linkOf(books)?.providerIds)
      return listed((accountOf(books, linkOf(books))?.providers ?? []).filter(({id}) => chosen.has(String(id))))
    },
  },
  'qz-fact-erp-link-hfn-pur-order-provider-saveProviderIds': {
    right: generalManager,
    run(sent, books) {
      const known = new Set(linkedAccount(books).providers.map(({id}) => String(id)))
      // The set drops repeats, so "5,5,7" is saved as "5,7". One unknown id refuses the whole
      // choice, and an empty text clears it.
      const ids = [...idsIn(sent.text('providerIds'))]
      if (ids.some(id => !known.has(id))) throw new Refusal('厂商不存在，请刷新后再试')
      books.change('shopLink', linkOf(books)?.id ?? 0, {providerIds: ids.join(',')})
    },
  },
} satisfies Operations
