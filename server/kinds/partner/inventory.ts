/*
 * Declares warehouses by type of goods, and holds the type fixed while stock lies there.
 */
import {sql} from '../../store/db'
import {code, ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

export const inventory = record({
  title: '仓库',
  fields: {
    name: text({need: '仓库名称', search: true, order: true}),
    typeId: code({1: '面料仓', 2: '辅料仓', 4: '成品仓'}, {need: '仓库类型'}),
    depId: ref('department', {title: '部门'}),
    remark: text(),
  },
  unique: ['name'],
})

inventory.rules = {
  work({id, typeId}, _lines, {db}, old) {
    // A new warehouse or an unchanged type needs no look at the stock.
    if (!old || old.typeId === typeId) return
    // Rows at zero don't count, but a negative number does, so it blocks the change too.
    const isEmpty = !db.get(sql`select 1 from stock where holder = ${id} and num <> 0`)
    if (!isEmpty) throw new Refusal('仓库里还有库存，不能更改类型')
  },
}
