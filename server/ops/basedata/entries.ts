import {entriesNamed} from '../../kinds/basedata/dict'
import {rightsOf} from '../../people/sessions'
import {generalManager, type Right} from '../../request/operation'
import type {Books} from '../../store/books'
import {idsIn} from '../../store/fields'
import type {RecordOf} from '../../store/kind'
import {someOf} from '../../store/names'
import {Refusal} from '../../store/refusal'
import type {Saved} from '../../store/save'

/**
 * A name was typed that is there already, disabled: it is enabled by who may do that, and anybody else learns whom to
 * ask.
 */
export function enableAgain(books: Books, table: 'dict' | 'process', id: number, name: string, rights: Right[]): Saved {
  if (rights.some(books.who.may)) return books.setFlag(table, id, 1)
  const may = [...rights, generalManager]
  const keepers = books.where('staff', {flag: 1}).filter(({authPhone, roleIds}) => {
    const own = authPhone && rightsOf(books.db, idsIn(roleIds))
    return own && may.some(right => own.has(right.id))
  })
  throw new Refusal(`“${name}”已存在但已停用，请联系${someOf(keepers.map(one => one.name))}启用它`, 'exists')
}

type Entry = Pick<RecordOf<'dict'>, 'typeId' | 'codeName'> & {parentCode?: string; props?: unknown}

/** The entry of that name, which may be there already and disabled; a new one where there is none. */
export function entryNamed(books: Books, {props, ...wanted}: Entry): number {
  const {typeId, codeName, ...place} = wanted
  const [found] = entriesNamed(books, typeId, codeName, place)
  if (!found) return books.save('dict', {mainBean: {...wanted, props}}).id
  if (found.flag !== 1) books.setFlag('dict', found.id, 1)
  return found.id
}
