import type {Books} from '../../store/books'
import {addPictures, namesOf} from '../../store/captions'
import type {Row} from '../../store/db'
import {idsIn} from '../../store/fields'

/**
 * A style beside quantities of its colours and sizes: without it the app draws no grid. Answered as `simpleProductInfo`,
 * in some places as `simpleProduceInfo` or `matProductInfo`.
 */
export function styleInfo(books: Books, styleId: number): Row {
  const {id, code, name, imgIds, spec1Ids, spec2Ids, productionType} = books.find('style', styleId)
  const names = namesOf(books.db, 'dict', [...idsIn(spec1Ids), ...idsIn(spec2Ids)])
  const listed = (ids: string) =>
    idsIn(ids)
      .map(id => names.get(id) ?? '')
      .join()
  const info = {
    matProductId: id,
    matProductCode: code ?? '',
    matProductName: name,
    matProductImgIds: imgIds ?? '',
    productionType,
    spec1Ids,
    spec1Names: listed(spec1Ids),
    spec2Ids,
    spec2Names: listed(spec2Ids),
  }
  if (imgIds) addPictures(info, 'matProductImgIds', books.who)
  return info
}
