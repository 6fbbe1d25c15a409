/*
 * Makes one ticket for each bundle, in the order given, with its style, size, colour and count,
 * plan and QR code. Styles, plans and names are fetched for all bundles together before the
 * tickets are built.
 */
import {bundleTicket} from '../kinds/cutting/bundle'
import {codesOf} from '../kinds/produce/ticketCode'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {RecordOf} from '../store/kind'
import {fromInt} from '../store/num'
import type {Label} from './document'
import {headOf} from './styleLabels'

/** What goes with each bundle from hand to hand. */
export function bundleTickets(books: Books, bundles: RecordOf<'bundle'>[]): Label[] {
  const styles = books.referred('style', bundles, 'productId')
  const plans = books.referred('producePlan', bundles, 'producePlanId')
  const specs = namesOf(
    books.db,
    'dict',
    bundles.flatMap(bundle => [bundle.spec1Id, bundle.spec2Id]),
  )
  const codeOf = codesOf(books, bundleTicket)
  // `num` is a whole number with four decimals in it: 250000 prints as 25件. A bundle without a
  // plan gets an empty line in its place.
  return bundles.map(({id, productId, producePlanId, packageNo, spec1Id, spec2Id, num, billTime}) => ({
    ...headOf(styles.get(productId ?? 0)),
    marks: [`${specs.get(spec2Id)}　${fromInt(num, 4)}件`, specs.get(spec1Id) ?? ''],
    lines: [`包号 ${packageNo}`, plans.get(producePlanId ?? 0)?.billNo ?? '', billTime.slice(0, 10)],
    qr: codeOf(id),
    copies: 1,
  }))
}
