// @vitest-environment happy-dom
import {waitFor} from '@testing-library/react'
import {expect, test} from 'vitest'
import {BillType, MaterialType} from '@/core/enums'
import {seed} from '../../server/seed'
import {name, type Row, sql} from '../../server/store/db'
import {testFactory} from '../server/factory'
import {openPhone} from './openScreens'
import {type ScreenName, walk} from './week'

/**
 * Opens the form of one stored record after another, saves it and compares the database before and
 * after. Each entry of `forms` names a screen, the table behind it, what the screen needs besides
 * the id, and the steps that `walk` takes there. The version tells when the save has arrived; the
 * record and its lines must then be unchanged, and the remark is judged by the steps.
 */
type Form = [screen: ScreenName, table: string, params?: object, steps?: string]

const {Fabric, Accessories} = MaterialType
const factory = {providerListType: 'ProcessingVuzavad'}
/**
 * Entries without steps empty the remark and save. One screen may stand here several times, as its
 * params decide which table it edits.
 */
const forms: Form[] = [
  ['ProcessDetailScreen', 'process', {}, '保存'],
  ['BalanceAccountDetailScreen', 'finAccount', {}, '保存'],
  ['MatEditScreen', 'style', {}, '编辑 > 备注= > 保存'],
  ['FabricDetailScreen', 'fabric', {materialType: Fabric}, '保存'],
  ['FabricDetailScreen', 'accessories', {materialType: Accessories}, '保存'],
  ['InvDetailScreen', 'inventory'],
  ['ProviderDetailScreen', 'provider'],
  ['ProviderDetailScreen', 'processingFactory', factory],
  ['DepartmentDetailScreen', 'department', {}, '保存'],
  ['AddClientScreen', 'client'],
  ['AddOrderScreen', 'salesOrder'],
  ['FabricPurchaseScreen', 'fabricPurOrder', {billType: BillType.FabricPurchaseOrder}],
  ['FabricPurchaseScreen', 'fabricPurBill', {billType: BillType.FabricPurchase}],
  ['FabricPurchaseScreen', 'accessoriesPurOrder', {billType: BillType.AccessoriesPurchaseOrder}],
  ['FabricPurchaseScreen', 'accessoriesPurBill', {billType: BillType.AccessoriesPurchase}],
  ['ProductPurInScreen', 'garmentPurBill'],
]

test('a record that is saved from its form is as it was, but for the remark that was taken out', async () => {
  const phone = await openPhone(() => testFactory(':memory:', seed))
  const {books, house} = phone
  // Read once, to find the tables of lines by their names later on.
  const tables = house.db.all(sql`select name from sqlite_master where type = 'table'`).map(table => String(table.name))
  for (const [screen, table, params, steps = '备注= > 保存'] of forms) {
    const {id} = house.db.get(sql`select id from ${name(table)} where flag = 1 order by id`) as Row
    // The columns differ between the tables, and an update of one that doesn't exist would fail.
    const columns = house.db.all(sql`select name from pragma_table_info(${table})`).map(column => column.name)
    // Whatever the form has no row for, and what the example left empty.
    for (const text of ['remark', 'addressDetail', 'bankCard', 'bankName'].filter(text => columns.includes(text)))
      house.db.run(sql`update ${name(table)} set ${name(text)} = 'x' where id = ${id}`)
    // Sets apart what a save may change: the version, the date and the remark. Lines come from the
    // tables that begin with the table's name and an underscore, so `fabric` doesn't take in
    // `fabricPurOrder`. Each such table needs a `billId`. The ids of lines are left out, so a line
    // may be written anew as long as its content is the same.
    const stored = () => {
      const {ver, updatedDate, remark, ...record} = house.db.get(
        sql`select * from ${name(table)} where id = ${id}`,
      ) as Row
      const lines = tables
        .filter(lines => lines.startsWith(`${table}_`))
        .map(lines => house.db.all(sql`select * from ${name(lines)} where billId = ${id}`).map(({id, ...line}) => line))
      return {ver, remark, rest: {record, lines}}
    }
    const before = stored()
    await walk({id: () => 0, books}, screen, () => ({id, ...params}), steps)
    // Also the signal that the save is through; reading earlier would compare the old record with
    // itself.
    await waitFor(() => expect(stored().ver, `${screen} of ${table}`).toBe(before.ver + 1))
    const {remark, rest} = stored()
    expect(rest, `${screen} of ${table}`).toEqual(before.rest)
    // A remark that was emptied must be stored as null, not as empty text; with '保存' alone the 'x'
    // from above stays.
    expect(remark, `${screen} of ${table}`).toBe(steps.includes('备注=') ? null : before.remark)
  }
})
