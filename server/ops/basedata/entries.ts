import type {Books} from '../../store/books'
import type {RecordOf} from '../../store/kind'

type Entry = Pick<RecordOf<'dict'>, 'typeId' | 'codeName'> & {parentCode?: string; props?: unknown}

/** The entry of that name, which may be there already and disabled; a new one where there is none. */
export function entryNamed(books: Books, {props, ...wanted}: Entry): number {
  const [found] = books.where('dict', {...wanted, codeName: wanted.codeName.trim()})
  if (!found) return books.save('dict', {mainBean: {...wanted, props}}).id
  if (found.flag !== 1) books.setFlag('dict', found.id, 1)
  return found.id
}
