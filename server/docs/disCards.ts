/*
 * Makes one label for each bundle on a card sheet, saying what it is and which workshop does which
 * process to it. The sheet leads to its plan and the plan to the style. Head, fabric and steps are
 * the same on all labels; size, count, number and QR code are the bundle's own.
 */
import {fabricName as nameOfFabric} from '../kinds/basedata/parameter'
import {bundleNos, disCardTicket} from '../kinds/produce/disCard'
import {codesOf} from '../kinds/produce/ticketCode'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import {fromInt} from '../store/num'
import type {Label} from './document'
import {headOf} from './styleLabels'

/** A card for each bundle: what it is, and who does what to it. */
export function disCardLabels(books: Books, id: number): Label[] {
  const {producePlanId, fabricName} = books.find('disCard', id)
  const {billNo, productId} = books.find('producePlan', producePlanId)
  const head = headOf(books.find('style', productId))
  const [cards, processes] = [books.lines('disCard', 'cards', id), books.lines('disCard', 'processes', id)]
  const specs = namesOf(
    books.db,
    'dict',
    cards.flatMap(card => [card.spec1Id, card.spec2Id]),
  )
  // Asked for by plan, not counted from the place in `cards`.
  const nos = bundleNos(books.db, producePlanId)
  const factories = books.referred('processingFactory', processes, 'processingVuzavadId')
  const steps = books.referred('process', processes, 'processId')
  // A list of one or none, so that without a fabric no empty line is printed.
  const fabric = fabricName ? [`${nameOfFabric(books)}：${fabricName}`] : []
  const codeOf = codesOf(books, disCardTicket)
  // From here on `id` is that of the card and hides the sheet's, so number and QR code belong to
  // the single bundle.
  return cards.map(({id, spec1Id, spec2Id, num}) => ({
    ...head,
    marks: [`${specs.get(spec2Id)}　${fromInt(num, 4)}件`, specs.get(spec1Id) ?? ''],
    lines: [`${billNo}　第${nos.get(id)}扎`, ...fabric],
    steps: processes.map(
      ({processId, processingVuzavadId}) =>
        `${steps.get(processId)?.name}：${factories.get(processingVuzavadId)?.name}`,
    ),
    qr: codeOf(id),
    copies: 1,
  }))
}
