/*
 * Tells the app which sensitive columns a user may read, fill in or change, and lets role managers
 * set this for each role. The first operation answers for the user's own roles and one API call;
 * the other two read and save the bits of a single role. Both sides use the column ids from
 * `sensitive`, and a column without an entry counts as 0, no right at all.
 */
import type {ApiKey} from '@/core/api/operations'
import {permissionMap} from '@/core/permissionMap'
import {mayGive, refuseRights} from '../../kinds/partner/grants'
import {sensitive} from '../../people/functions'
import {columnRightsOf} from '../../people/sessions'
import {everyone, type Operations} from '../../request/operation'
import {idsIn} from '../../store/fields'
import {Refusal} from '../../store/refusal'

const columns = Object.values(sensitive).map(({id, name}) => ({columnName: id, columnLabel: name}))

/**
 * A call that isn't listed here is answered with no columns.
 */
const columnsOf = new Map<ApiKey, string[]>([
  ['qz-fact-erp-mat-product-list', ['costPrice']],
  ['qz-fact-erp-mat-product-getFull', ['costPrice']],
  ['qz-fact-erp-mat-fabric-getFull', ['costPrice']],
  ['qz-fact-erp-mat-accessories-getFull', ['costPrice']],
])

const {roleManger} = permissionMap.mine

export const columnRightOperations = {
  /** The rights of the user's own roles together, as bits: 1 read, 2 fill in, 4 change. */
  'qz-fact-erp-role-column-permission-getApiColumnConfig': {
    right: everyone,
    run(sent, books) {
      const rights = columnRightsOf(books.db, idsIn(books.find('staff', books.who.userId).roleIds))
      const names = columnsOf.get(sent.text('targetApiKey') as ApiKey) ?? []
      return {rows: names.map(name => ({apiColumn: name, ctrlBit: rights[name] ?? 0}))}
    },
  },
  'qz-fact-erp-role-column-permission-getRoleColumnConfig': {
    right: roleManger,
    // `editable` depends on who asks: it tells whether this user may give the column to this role.
    run(sent, books) {
      const role = books.find('role', sent.id('roleId'))
      return {
        rows: columns.map(column => ({
          ...column,
          ctrlBit: role.columnRights?.[column.columnName] ?? 0,
          editable: mayGive(books, role, [column.columnName]) ? 1 : 0,
        })),
      }
    },
  },
  'qz-fact-erp-role-column-permission-saveRoleColumnConfig': {
    right: roleManger.update,
    run(sent, books) {
      const known = new Set(columns.map(column => column.columnName))
      const rights = sent.list('columns').map((column): [string, number] => {
        const [name, bits] = [column.text('columnName'), column.int('ctrlBit')]
        // Three bits make 0 to 7; 5, for instance, is read and change without fill in.
        if (!known.has(name) || bits < 0 || bits > 7) throw new Refusal('敏感字段有误')
        return [name, bits]
      })
      const role = books.find('role', sent.id('roleId'))
      // Only columns whose bits differ are put to `refuseRights`. With 1 stored, sending 1 again
      // passes, while 3 needs the right to give that column.
      const changed = rights.flatMap(([name, bits]) => (bits === (role.columnRights?.[name] ?? 0) ? [] : name))
      refuseRights(books, role, changed)
      books.change('role', role.id, {columnRights: Object.fromEntries(rights)})
    },
  },
} satisfies Operations
