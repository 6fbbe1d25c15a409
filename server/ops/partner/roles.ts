import {permissionMap} from '@/core/permissionMap'
import {inItsWords} from '../../kinds/basedata/parameter'
import {functionsOf, mayGive, refuseRights, refuseRole, rightsWith} from '../../kinds/partner/grants'
import {allFunctionCodes, type FunctionNode, functionTree, isFunctionCode} from '../../people/functions'
import {endSessions} from '../../people/sessions'
import {everyone, generalManager, type Operations, type SignedIn} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {contains, type Row, sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {someOf} from '../../store/names'
import {Refusal} from '../../store/refusal'
import {get, list, save} from '../common'
import {refuseLockout} from '../shell/lockout'

const {roleManger, staffManger} = permissionMap.mine

/** Whoever held the old number can no longer come in, neither by a session nor by the password; but who changes his own. */
function endAccess({db, who}: Books, userId: number) {
  endSessions(db, userId, who.sessionId)
  db.run(sql`delete from password where userId = ${userId}`)
}

/** It gives its rights to everybody who has the role, or takes them away. */
const setFlag = (flag: number) =>
  ({
    right: roleManger.disable,
    run(sent, books) {
      refuseRole(books, sent.id('id'))
      books.setFlag('role', sent.id('id'), flag)
      refuseLockout(books)
    },
  }) satisfies SignedIn

/** Who would lose its functions with it. */
function addHolders<R extends Row>(roles: R[], books: Books) {
  const people = books.where('staff', {flag: 1})
  return telling(roles, ({id}) => ({
    staffNames: someOf(people.flatMap(({name, roleIds}) => (idsIn(roleIds).includes(id) ? name : []))),
  }))
}

/** Which of them its user may give to others, or take from them. */
function addGivable<R extends Row>(roles: R[], books: Books) {
  const found = books.referred('role', roles, 'id')
  return telling(roles, ({id}) => {
    const own = found.get(id)
    return {editable: own && mayGive(books, own, rightsWith(own)) ? 1 : 0}
  })
}

/** As the workbench calls them. */
const inWordsOf = (books: Books, nodes: FunctionNode[]): FunctionNode[] =>
  nodes.map(({value, childItems, ...node}) => ({
    ...node,
    value: inItsWords(books, value),
    childItems: inWordsOf(books, childItems),
  }))

type Allowed = {phone: string; staffId: number; staffName: string; flag: number}

export const roleOperations = {
  'qz-fact-erp-role-list': list('role', {right: [roleManger, staffManger], more: addGivable}),
  'qz-fact-erp-role-get': get('role', {right: roleManger, more: addHolders}),
  'qz-fact-erp-role-save': save('role', {add: roleManger.add, update: roleManger.update}),
  'qz-fact-erp-role-enable': setFlag(1),
  'qz-fact-erp-role-disable': setFlag(0),

  'qz-fact-erp-func-tree': {right: roleManger, run: (_sent, books) => ({rows: inWordsOf(books, functionTree)})},
  'qz-fact-erp-getRoleFunc': {
    right: roleManger,
    run: (sent, books) => ({funcCodes: functionsOf(books.find('role', sent.id('roleId')))}),
  },
  'qz-fact-erp-saveRoleFunc': {
    right: roleManger.update,
    run(sent, books) {
      const codes = [sent.fields.funcCodes ?? []].flat().map(String)
      if (!codes.every(isFunctionCode)) throw new Refusal('功能权限有误，请刷新后再试')
      const role = books.find('role', sent.id('roleId'))
      if (sent.fields.seen !== undefined && sent.text('seen') !== role.funcCodes)
        throw new Refusal('别人刚刚修改了这个岗位的权限，您的修改还在，请核对后再保存', 'stale')
      refuseRights(books, role, codes, functionsOf(role))
      books.change('role', role.id, {funcCodes: codes.join(',')})
      refuseLockout(books)
    },
  },
  /** Names no role. The general manager's gets every function again, those that are new to it included. */
  'qz-fact-erp-func-init': {
    right: generalManager,
    run(_sent, books) {
      for (const {id} of books.where('role', {code: 'gm'}))
        books.change('role', id, {funcCodes: allFunctionCodes.join(',')})
    },
  },

  /** All who may sign in; of others than a general manager only himself. */
  'qz-fact-erp-staff-auth-detail': {
    right: everyone,
    run(sent, books) {
      const own = books.who.may(generalManager) ? sql`true` : sql`id = ${books.who.userId}`
      const text = sent.text('searchToken')
      const like = contains(text)
      const details = books.db.all<Allowed>(sql`select authPhone phone, id staffId, name staffName, flag from staff
        where factoryId = ${books.who.factoryId} and authPhone <> '' and ${own} and (name ${like} or authPhone ${contains(text.replace(/\s/g, ''))}) order by id`)
      return {details}
    },
  },
  'qz-fact-erp-staff-add-auth': {
    right: generalManager,
    run(sent, books) {
      const phone = sent.mobile('phone')
      const person = books.find('staff', sent.id('staffId'))
      if (person.staffType !== 1) throw new Refusal('工人不能登录')
      // A number signs in to one factory only, so those of others count too.
      const holder = books.db.get(
        sql`select name, factoryId from staff where authPhone = ${phone} and id <> ${person.id}`,
      )
      if (holder)
        throw new Refusal(
          holder.factoryId === books.who.factoryId ? `该手机号已授权给${holder.name}` : '该手机号已被其他工厂使用',
        )
      if (person.authPhone !== phone) endAccess(books, person.id)
      books.change('staff', person.id, {authPhone: phone})
    },
  },
  /** Anybody may give up his own login. */
  'qz-fact-erp-staff-del-auth': {
    right: (sent, {who}) => (sent.id('staffId') === who.userId ? everyone : generalManager),
    run(sent, books) {
      const staffId = sent.id('staffId')
      books.change('staff', staffId, {authPhone: ''})
      endAccess(books, staffId)
      refuseLockout(books)
    },
  },
} satisfies Operations
