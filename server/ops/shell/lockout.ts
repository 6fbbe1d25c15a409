import {permissionMap} from '@/core/permissionMap'
import {rightsOf} from '../../people/sessions'
import {generalManager} from '../../request/operation'
import type {Books} from '../../store/books'
import {sql} from '../../store/db'
import {idsIn} from '../../store/fields'
import {Refusal} from '../../store/refusal'

const {roleManger, staffManger} = permissionMap.mine
const needed = [generalManager, roleManger.update, staffManger.update]

/** A general manager must remain who can sign in and give rights to others, or nobody ever could again. */
export function refuseLockout({db, who}: Books) {
  const users = db.all(sql`select roleIds from staff
    where factoryId = ${who.factoryId} and flag = 1 and authPhone <> ''`)
  const isOpen = users.some(({roleIds}) => {
    const rights = rightsOf(db, idsIn(roleIds))
    return needed.every(({id}) => rights.has(id))
  })
  if (!isOpen) throw new Refusal('至少要有一位能登录的总经理可以设置岗位和员工')
}
