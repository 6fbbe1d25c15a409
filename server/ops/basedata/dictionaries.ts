/*
 * Answers the app's requests about dictionary entries such as colours, sizes, units and colour
 * cards. Reading is open to `anyFunction`, while the right to a change depends on the entry's type
 * and comes from `rightTo`. A new entry goes through `saveNew`, which first looks for a disabled
 * one of the same name and enables that instead of making a second. Colour numbers are entries
 * too, tied to their card by `parentCode`. Fixed system dictionaries, the category tree and the
 * code lists are served from memory.
 */
import {DictCodes} from '@/core/enums'
import {hexColorIn} from '@/core/material/specs'
import {permissionMap} from '@/core/permissionMap'
import {categoryTree} from '../../fixed/categories'
import {colorCardType, colorNumberType} from '../../fixed/dictTypes'
import {systemDict} from '../../fixed/systemDicts'
import {entriesNamed} from '../../kinds/basedata/dict'
import {countedIn, isKilogram} from '../../kinds/material/units'
import {anyFunction, type Operations, type Right, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {contains, type Sql, sql} from '../../store/db'
import {Refusal} from '../../store/refusal'
import type {Saved} from '../../store/save'
import {idFrom, Sent} from '../../store/sent'
import {get, list} from '../common'
import {codeLists} from './codeLists'
import {rightTo} from './dictRights'
import {enableAgain, entryNamed} from './entries'

const {colorManger, sizeManger} = permissionMap.workbench.basic

/**
 * For an entry that exists, the stored type decides about the right, whatever `typeId` is sent
 * beside the id.
 */
const typeOf = (sent: Sent, books: Books) =>
  sent.id('id') ? books.find('dict', sent.id('id')).typeId : sent.text('typeId')

/** What is put in order by hand, and by whom. Elsewhere the order means something: the first unit is the base unit. */
const ordered = new Map<string, Right>([
  [DictCodes.Color, colorManger],
  [DictCodes.Size, sizeManger],
])

/**
 * The operation lets in whoever has one of the two rights, so each entry is checked again by its
 * own type: the right to order colours doesn't extend to sizes. A type that isn't in `ordered` is
 * refused in the same way.
 */
function orderEntries(sent: Sent, books: Books) {
  for (const entry of sent.list('jsonParam')) {
    const right = ordered.get(books.find('dict', entry.id('id')).typeId)
    if (!right || !books.who.may(right)) throw new Refusal('您没有调整此排序的权限，请联系管理员', 'no_right')
    books.change('dict', entry.id('id'), {showOrder: entry.int('showOrder')})
  }
}

/**
 * `list` gets these as `also` and `like` reads them, so a new filter has to be added in both
 * places.
 */
const names = ['codeNameLike', 'bizCodeNameLike', 'isWeight'] as const

/** `codeNameLike` looks in the name, `bizCodeNameLike` also in the user's own code. `isWeight`: units for yarn. */
const like = (sent: Sent): Sql[] => [
  ...(sent.has('codeNameLike') ? [sql`codeName ${contains(sent.text('codeNameLike'))}`] : []),
  ...(sent.is('isWeight') ? [isKilogram] : []),
  ...(sent.has('bizCodeNameLike') ? [nameOrCode(sent.text('bizCodeNameLike'))] : []),
]
/**
 * The brackets hold the `or` together when further conditions are joined to it by `and`, which
 * binds tighter.
 */
const nameOrCode = (text: string) => sql`(codeName ${contains(text)} or ifnull(bizCode, '') ${contains(text)})`

/**
 * The type is fixed by the operation, not taken from the request; what is sent can narrow the list
 * further.
 */
const listOf = (typeId: string) =>
  list('dict', {right: anyFunction, also: names, where: sent => [sql`typeId = ${typeId}`, ...like(sent)]})

/**
 * Enabling and disabling need the same right, the one called 'disabled'.
 */
const setFlag = (flag: number) =>
  ({
    right: (sent, books) => rightTo('disabled', typeOf(sent, books)),
    run: (sent, books) => books.setFlag('dict', sent.id('id'), flag),
  }) satisfies SignedIn

/**
 * Entries of these types are told with `countedIn`; for others it stays undefined. The element
 * type is `unknown` so that `includes` takes any `typeId`.
 */
const units: unknown[] = [DictCodes.FabricUnit, DictCodes.AccessoriesUnit, DictCodes.ProductUnit]

/**
 * The code of an entry is its id as text: id 57 is answered with `codeValue` "57".
 */
const withCode = (saved: Saved) => ({...saved, codeValue: String(saved.id)})

/** A new name may be there already, disabled. Then it gets the code that was typed beside it. */
function saveNew(sent: Sent, books: Books) {
  // The same name may exist under another provider or parent, so both are part of the search.
  // Where they are missing, zero or empty they count as null.
  const [typeId, codeName] = [sent.text('typeId'), sent.text('codeName')]
  const {props} = sent.fields as {props?: {providerId?: unknown}}
  const providerId = idFrom(props?.providerId) || null
  const [old] = entriesNamed(books, typeId, codeName, {providerId, parentCode: sent.text('parentCode') || null})
  // No entry of that name, or one that isn't disabled, leads to an ordinary save. The id is
  // dropped because only the right to add was checked: with an id the save could edit an existing
  // entry.
  if (old?.flag !== 0) return withCode(books.save('dict', {mainBean: {...sent.fields, id: undefined}}))
  const {id} = old
  const enabled = enableAgain(books, 'dict', id, codeName, rightTo('disabled', typeId))
  const bizCode = sent.text('bizCode')
  // `enableAgain` has thrown by now if the user may not enable. Without the right to update, the
  // entry is enabled all the same and keeps its old code.
  const hasNewCode = bizCode && rightTo('update', typeId).some(books.who.may)
  return withCode(hasNewCode ? books.save('dict', {mainBean: {id, bizCode}}) : enabled)
}

export const dictionaryOperations = {
  'qz-fact-erp-dict-list': list('dict', {right: anyFunction, also: names, where: like}),
  /** All entries at once, for a phone that keeps them; there 0 means in use. */
  'qz-fact-erp-facade-client-sync-data': {
    right: anyFunction,
    run(_sent, {db, who}) {
      // Disabled entries are included. The flag is turned round: 1 becomes 0, while 0 and -1
      // become 1. An entry without a parent gets 0.
      const rows = db.all(sql`select id, bizCode, codeName, cast(codeValue as int) codeValue, createdDate createDate,
        namepy, flag <= 0 flag, cast(ifnull(parentCode, 0) as int) parentCode, showOrder, cast(typeId as int) typeId,
        factoryId unitId, updatedDate from dict where factoryId = ${who.factoryId} order by id`)
      return {rows, total: rows.length}
    },
  },
  'qz-fact-erp-dict-get': get('dict', {
    right: anyFunction,
    more: (entries, books) =>
      telling(entries, ({id, typeId}) => ({countedIn: units.includes(typeId) ? countedIn(books, id) : undefined})),
  }),
  'qz-fact-erp-dict-save': {
    right: (sent, books) => rightTo(sent.id('id') ? 'update' : 'add', typeOf(sent, books)),
    run: (sent, books) =>
      sent.id('id') ? withCode(books.save('dict', {mainBean: sent.fields})) : saveNew(sent, books),
  },
  'qz-fact-erp-dict-saveOrEnable': {right: sent => rightTo('add', sent.text('typeId')), run: saveNew},
  'qz-fact-erp-dict-enable': setFlag(1),
  'qz-fact-erp-dict-disable': setFlag(0),
  'qz-fact-erp-dict-setShowOrderBatch': {right: [...ordered.values()], run: orderEntries},
  'qz-fact-erp-dict-findWorkmanship': listOf(DictCodes.SpecialProcess),
  'qz-fact-erp-dict-findColorCard': listOf(colorCardType),
  'qz-fact-erp-dict-getColorCard': {
    right: anyFunction,
    run(sent, books) {
      // A card's code is its id, so `codeValue` serves to find the record.
      const {mainBean: card} = books.get('dict', sent.id('codeValue'), sent)
      // The id may belong to an entry of any type, so one that isn't a colour card is answered as
      // not existing.
      if (card.typeId !== colorCardType) throw new Refusal('色卡不存在')
      const token = sent.text('searchToken')
      // Just `wrapper` is passed on, so that the request's other fields don't act as filters on
      // the colour numbers.
      const {rows} = books.list('dict', new Sent({wrapper: sent.fields.wrapper}), {
        where: [
          sql`typeId = ${colorNumberType} and parentCode = ${card.codeValue}`,
          ...(token ? [nameOrCode(token)] : []),
        ],
      })
      return {...card, details: rows}
    },
  },
  /** A new colour number, in which a fabric comes from now on. */
  'qz-fact-erp-mat-fabric-appendColorToFabric': {
    right: rightTo('add', colorNumberType),
    run(sent, books) {
      const {id} = books.find('fabric', sent.id('fabricId'))
      const number = sent.part('colorNum')
      // The entry has to be there before the fabric is touched, as the fabric's line holds its id.
      const [codeName, parentCode] = [number.text('codeName'), number.text('parentCode')]
      // The card may have it already, in which the fabric only didn't come so far.
      const colorId = number.id('id')
        ? books.save('dict', {mainBean: {...number.fields, typeId: colorNumberType}}).id
        : entryNamed(books, {typeId: colorNumberType, codeName, parentCode, props: number.fields.props})
      const colors = books.lines('fabric', 'details', id)
      // The lines already there are sent along with the new one. A fabric that has the colour is
      // not saved again, so a repeated request adds no second line.
      if (!colors.some(color => color.colorId === colorId))
        books.save('fabric', {mainBean: {id}, details: [...colors, {colorId}]}, {keepsAll: true})
      // Read back from the entry: where `entryNamed` found an existing one, the `props` that were
      // sent haven't been stored.
      const {props} = books.find('dict', colorId)
      return {id: colorId, val: colorId, codeValue: String(colorId), hexColor: hexColorIn(props)}
    },
  },

  'qz-fact-erp-sys-dict-list': {
    right: anyFunction,
    run: sent =>
      Object.fromEntries(
        sent
          .text('typeIds')
          .split(',')
          .map(typeId => [typeId, systemDict(typeId)]),
      ),
  },
  'qz-fact-erp-mat-std-class-tree': {right: anyFunction, run: () => ({options: categoryTree})},
  'qz-fact-erp-direct-codes': {
    right: anyFunction,
    run(sent, {who: {named = text => text}}) {
      const options = codeLists.get(sent.text('domain'))
      if (!options) throw new Refusal('没有这个代码表')
      // `codeLists` is shared by all requests, so the user's own wording goes into new objects.
      // Codes stay as they are.
      return {options: options.map(({code, value}) => ({code, value: named(value)}))}
    },
  },
} satisfies Operations
