import {codeOf} from '../kinds/cutting/bundle'
import type {Books} from '../store/books'
import {namesOf} from '../store/captions'
import type {RecordOf} from '../store/kind'
import {fromInt} from '../store/num'
import type {Label} from './document'

/** What goes with each bundle from hand to hand. */
export function bundleTickets(books: Books, bundles: RecordOf<'bundle'>[]): Label[] {
  const styles = books.referred('style', bundles, 'productId')
  const plans = books.referred('producePlan', bundles, 'producePlanId')
  const specs = namesOf(
    books.db,
    'dict',
    bundles.flatMap(bundle => [bundle.spec1Id, bundle.spec2Id]),
  )
  return bundles.map(({id, productId, producePlanId, packageNo, spec1Id, spec2Id, num, billTime}) => ({
    title: `${styles.get(productId ?? 0)?.label}　${specs.get(spec1Id)}　${specs.get(spec2Id)}`,
    lines: [
      `包号 ${packageNo}　${fromInt(num, 4)}件`,
      plans.get(producePlanId ?? 0)?.billNo ?? '',
      billTime.slice(0, 10),
    ],
    qr: codeOf(id),
    copies: 1,
  }))
}
