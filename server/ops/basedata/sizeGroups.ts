/*
 * Answers requests about size groups, whose lines point to dictionary entries. The list tells the
 * members of each group as joined texts, which `addMembers` puts together, while a single group is
 * given with its lines. Saving, enabling and disabling need the rights of the size group screen.
 */
import {joinNames} from '@/core/names'
import {permissionMap} from '@/core/permissionMap'
import {anyFunction, type Operations} from '../../request/operation'
import type {Books} from '../../store/books'
import {telling} from '../../store/captions'
import {anyOf, type Row, sql} from '../../store/db'
import {disable, enable, getFull, list, save} from '../common'

const {sizeGroup} = permissionMap.workbench.basic

function addMembers<R extends Row>(groups: R[], {db}: Books) {
  // A line's `codeValue` holds the id of the entry, hence the join on `dict.id`. A line whose
  // entry no longer exists drops out.
  const lines = db.all(sql`select billId, dict.codeValue, codeName, dict.flag from dictGroup_details line
    join dict on dict.id = line.codeValue where billId ${anyOf(groups.map(group => group.id))} order by line.id`)
  const members = Map.groupBy(lines, line => line.billId)
  return telling(groups, ({id}) => {
    // Codes and flags run in the same order: "12,15" beside "1,0" says that 15 is disabled.
    // Without members both are empty text.
    const own = members.get(id) ?? []
    return {
      childNames: joinNames(own.map(member => member.codeName)),
      childCodeValues: own.map(member => member.codeValue).join(','),
      childFlags: own.map(member => member.flag).join(','),
    }
  })
}

export const sizeGroupOperations = {
  'qz-fact-erp-dict-group-findList': list('dictGroup', {right: anyFunction, more: addMembers}),
  'qz-fact-erp-dict-group-getFull': getFull('dictGroup', {
    right: anyFunction,
    // As text, like the `codeValue` of the entries themselves: the app compares them.
    more: ({details}) => ({details: details.map(line => ({...line, codeValue: String(line.codeValue)}))}),
  }),
  'qz-fact-erp-dict-group-saveFull': save('dictGroup', {add: sizeGroup.add, update: sizeGroup.update}),
  'qz-fact-erp-dict-group-enable': enable('dictGroup', sizeGroup.disabled),
  'qz-fact-erp-dict-group-disable': disable('dictGroup', sizeGroup.disabled),
} satisfies Operations
