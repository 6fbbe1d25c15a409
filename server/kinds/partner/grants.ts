import {generalManager} from '../../request/operation'
import type {Books} from '../../store/books'
import type {RecordOf} from '../../store/kind'
import {Refusal} from '../../store/refusal'

type Role = RecordOf<'role'>

/** What is in only one of them. */
const differing = <T>(some: T[], others: T[]) => [
  ...some.filter(one => !others.includes(one)),
  ...others.filter(one => !some.includes(one)),
]

export const functionsOf = ({funcCodes}: Role) => funcCodes.split(',').filter(Boolean)

/**
 * Nobody hands on, or takes from others, what he may not do himself; a role's rights are these in place of the old ones.
 * The general manager may everything.
 */
export function refuseRights(books: Books, role: Role, rights: string[], old: string[] = []) {
  if (mayGive(books, role, differing(rights, old))) return
  if (role.code === 'gm') throw new Refusal('只有总经理可以设置总经理岗位', 'no_right')
  throw new Refusal('您只能分配或取消自己拥有的权限，其他的请联系总经理', 'no_right')
}

/** Whether a role's user may have these rights from him, or lose them. */
export const mayGive = ({who}: Books, {code}: Role, rights: string[]): boolean =>
  who.may(generalManager) || (code !== 'gm' && rights.every(id => who.may({id})))

/** All that somebody gets with a role, or loses. */
export const rightsWith = (role: Role) => [
  ...functionsOf(role),
  ...Object.entries(role.columnRights ?? {}).flatMap(([column, bits]) => (bits ? column : [])),
]

/** The same for a whole role. */
export function refuseRole(books: Books, roleId: number) {
  const role = books.find('role', roleId)
  refuseRights(books, role, rightsWith(role))
}

export function refuseRoles(books: Books, roleIds: number[], old: number[]) {
  for (const id of differing(roleIds, old)) refuseRole(books, id)
}
