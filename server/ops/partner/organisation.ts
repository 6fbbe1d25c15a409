/*
 * Keeps departments, warehouses, staff and workers, and invites workers to join. Staff and workers
 * share the `staff` table and are told apart by `staffType`, so `keeperOf` picks the rights that
 * apply before a person is read, saved, enabled or disabled. Saving a person and switching one on
 * or off both end in `refuseLockout`, which has to come after the change. Lists and single records
 * get names added on the way out, which are not stored.
 */
import {joinNames} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {isInUse} from '../../ledger/stockFigures'
import {cardOf} from '../../outside/miniProgram'
import {acceptInvitation, invitationCode, invitationTo} from '../../people/invitations'
import {rightsOf} from '../../people/sessions'
import {anyFunction, generalManager, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {namesOf, telling} from '../../store/captions'
import {anyOf, type Row, type Sql, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {hasAll, hasAny} from '../../store/list'
import {someOf} from '../../store/names'
import {Refusal} from '../../store/refusal'
import type {Sent} from '../../store/sent'
import {disable, enable, get, list, save} from '../common'
import {refuseLockout} from '../shell/lockout'

const {department, storehouse, staffManger, worker} = permissionMap.mine

/** Workers are kept on another screen than staff, by other people. */
const keeperOf = (sent: Sent, books: Books) => {
  // For somebody who exists the stored type counts, not the one sent; otherwise a request could
  // pick the right it is checked against.
  const type = sent.id('id') ? books.find('staff', sent.id('id')).staffType : sent.int('staffType')
  return type === 2 ? worker : staffManger
}

const setFlag = (flag: number) =>
  ({
    // Enabling asks for the right to disable too, as it does for departments and warehouses.
    right: (sent, books) => keeperOf(sent, books).disable,
    run(sent, books) {
      const {id, roleIds} = books.find('staff', sent.id('id'))
      // Holds for disabling only, where `flag` is 0.
      if (!flag && id === books.who.userId) throw new Refusal('不能停用自己')
      // Looks at the rights of the person's roles, so a keeper of staff can't switch a general
      // manager on or off without being one.
      if (!books.who.may(generalManager) && rightsOf(books.db, idsIn(roleIds)).has(generalManager.id))
        throw new Refusal('只有总经理可以停用或启用总经理', 'no_right')
      books.setFlag('staff', id, flag)
      // It is given nothing but the books, so the change has to be in them before it can judge who
      // is left.
      refuseLockout(books)
    },
  }) satisfies SignedIn

/** Without a type staff are meant: a worker is never shown in their place. */
function staffConditions(sent: Sent, {db, who}: Books): Sql[] {
  const conditions = sent.has('staffType') ? [] : [sql`staffType = 1`]
  // Three cases: without `authFlag` both kinds are listed, when it is true those with an
  // `authPhone`, when it is false those without.
  if (sent.has('authFlag')) conditions.push(sent.is('authFlag') ? sql`authPhone <> ''` : sql`authPhone = ''`)
  if (sent.has('roleCode')) {
    // A role code is looked up within the user's own factory, since the ids found here are what
    // people carry in `roleIds`.
    const roles = db.all(
      sql`select id from role where code = ${sent.text('roleCode')} and factoryId = ${who.factoryId}`,
    )
    const ids = roles.map(role => role.id)
    conditions.push(hasAny('roleIds', ids))
  }
  return conditions
}

function addProcessNames<R extends Row>(people: R[], {db}: Books) {
  // The names for all people are fetched in one go and then dealt out by id. Somebody without
  // processes gets no `processNames`.
  const names = namesOf(
    db,
    'process',
    people.flatMap(person => idsIn(person.processIds)),
  )
  return telling(people, ({processIds}) => ({
    processNames: processIds ? joinNames(idsIn(processIds).map(id => names.get(id))) : undefined,
  }))
}

/** What lies in a warehouse: whoever disables it is told. */
const addGoods = <R extends Row>(warehouses: R[], {db}: Books) =>
  telling(warehouses, ({id = 0}) => {
    // Any number but zero counts, so goods with a negative stock are named as well.
    const goods = db.all(sql`select name from goods where id in
      (select matId from stock where holder = ${id} and num <> 0) order by id`)
    return {stockNames: someOf(goods.map(one => one.name))}
  })

export const organisationOperations = {
  'qz-fact-erp-department-list': list('department', {right: anyFunction}),
  'qz-fact-erp-department-save': save('department', {add: department.add, update: department.update}),
  'qz-fact-erp-department-enable': enable('department', department.disable),
  'qz-fact-erp-department-disable': disable('department', department.disable),

  'qz-fact-erp-inventory-list': list('inventory', {
    right: anyFunction,
    also: ['orHolding'],
    // Without `orHolding` no condition is added here.
    where: sent => (sent.is('orHolding') ? [isInUse('inventory')] : []),
  }),
  'qz-fact-erp-inventory-get': get('inventory', {right: anyFunction, more: addGoods}),
  'qz-fact-erp-inventory-save': save('inventory', {add: storehouse.add, update: storehouse.update}),
  'qz-fact-erp-inventory-enable': enable('inventory', storehouse.disable),
  'qz-fact-erp-inventory-disable': disable('inventory', storehouse.disable),

  'qz-fact-erp-staff-list': list('staff', {
    right: anyFunction,
    also: ['authFlag', 'roleCode'],
    where: staffConditions,
    more: addProcessNames,
  }),
  'qz-fact-erp-staff-getStaff': get('staff', {right: keeperOf, more: addProcessNames}),
  'qz-fact-erp-staff-saveStaff': {
    // Two choices in one: `keeperOf` gives the rights for staff or workers, and the id tells a
    // change from a new person.
    right: (sent, books) => keeperOf(sent, books)[sent.id('id') ? 'update' : 'add'],
    run(sent, books) {
      const saved = books.save('staff', {mainBean: sent.fields})
      // A save can change somebody's roles, so the same check is needed here as after disabling.
      refuseLockout(books)
      return saved
    },
  },
  'qz-fact-erp-staff-enableStaff': setFlag(1),
  'qz-fact-erp-staff-disableStaff': setFlag(0),

  /** Workers who can do a process; without one, all workers. */
  'qz-fact-erp-staff-listByProcess': list('staff', {
    right: anyFunction,
    also: ['processId'],
    where: sent => [sql`staffType = 2`, hasAll('processIds', sent.ids('processId'))],
    // The names from `namesOf` take the place of the plain ones, which remain where none is found.
    // The process names are added first and stay.
    more(workers, books) {
      const names = namesOf(
        books.db,
        'staff',
        workers.map(({id}) => id),
      )
      return telling(addProcessNames(workers, books), ({id, name}) => ({name: names.get(id) ?? name}))
    },
  }),
  /** The processes that a worker can do. */
  'qz-fact-erp-staff-process-byStaff': list('process', {
    right: anyFunction,
    also: ['staffId'],
    // Starts from the worker's own `processIds`, the reverse of the list above.
    where: (sent, books) => [sql`id ${anyOf(idsIn(books.find('staff', sent.id('staffId')).processIds))}`],
  }),

  'qz-fact-erp-wx-createMpInviterWxCode': {
    right: worker,
    run: (_sent, books) => ({val: invitationCode(books)}),
  },
  'qz-fact-erp-wx-getMpInviterShareParam': {
    right: worker,
    run(_sent, books) {
      // The same address goes into the outbox and into the card that is answered.
      const url = invitationTo(books)
      books.house.outbox.add({kind: '分享', title: '邀请工人加入', url})
      return cardOf(url)
    },
  },
  'qz-fact-erp-staff-workerRegister': {open: (sent, house) => acceptInvitation(house, sent)},
} satisfies Operations
