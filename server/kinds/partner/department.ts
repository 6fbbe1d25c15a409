/*
 * Keeps departments as one tree, checked on each save against the stored ones.
 */
import {ref, text} from '../../store/fields'
import {record} from '../../store/kind'
import {Refusal} from '../../store/refusal'

/** All of them below a single top one, which has no parent. */
export const department = record({
  title: '部门',
  fields: {
    name: text({need: '部门名称', search: true, order: true}),
    code: text(),
    parentId: ref('department', {title: '上级部门'}),
  },
  unique: ['name'],
})

department.rules = {
  work({id, parentId}, _lines, books) {
    // True for the first department and for the present top one, which may be saved without a
    // parent.
    const isTop = !books.where('department', {parentId: null}).some(top => top.id !== id)
    if (!parentId && !isTop) throw new Refusal('请选择上级部门')
    // Climbs from the new parent to the top: putting 5 under 8, whose parent is 5, meets 5 again
    // and is refused.
    for (let above = parentId; above; above = books.find('department', above).parentId)
      if (above === id) throw new Refusal('上级部门不能是本部门或它的下级部门')
  },
}
