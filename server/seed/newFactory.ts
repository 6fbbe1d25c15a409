import {DictCodes} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'
import {allFunctionCodes, codesOf} from '../people/functions'
import type {Books} from '../store/books'

const {goods, basic, provider} = permissionMap.workbench

/** What no screen of the app can enter, or nothing can be started without. */
const entries: Partial<Record<DictCodes, string[]>> = {
  [DictCodes.Season]: ['春季', '夏季', '秋季', '冬季', '四季'],
  [DictCodes.Ingredient]: ['棉', '涤纶', '羊毛', '羊绒', '腈纶', '锦纶', '氨纶', '粘胶', '莫代尔', '亚麻', '真丝'],
  [DictCodes.ProductUnit]: ['件', '套', '条'],
  [DictCodes.FabricUnit]: ['米', '千克', '码'],
  [DictCodes.AccessoriesUnit]: ['个', '米', '包'],
}

/** What every new factory has: its owner, who may do everything, and the lists above. */
export function furnish(books: Books, ownerMobile: string) {
  const depId = books.save('department', {mainBean: {name: '总经办'}}).id
  const manager = books.save('role', {mainBean: {name: '总经理'}}).id
  books.change('role', manager, {code: 'gm', funcCodes: allFunctionCodes.join(','), columnRights: {costPrice: 7}})
  const owner = books.save('staff', {
    mainBean: {name: '厂长', code: '001', phone: ownerMobile, staffType: 1, depId, roleIds: manager},
  })
  books.change('staff', owner.id, {authPhone: ownerMobile})

  // Only who has this role is offered as the designer of a style.
  const designer = books.save('role', {mainBean: {name: '设计师'}}).id
  const funcCodes = codesOf(
    [basic.matCode, basic.fabric, basic.accessories, basic.colorManger],
    [goods, provider.client],
  )
  books.change('role', designer, {code: 'designer', funcCodes})

  for (const [typeId, names] of Object.entries(entries))
    for (const codeName of names) books.save('dict', {mainBean: {typeId, codeName}})
}
