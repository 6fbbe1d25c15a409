import type {House} from '../request/operation'
import {accounts} from './accounts'
import {company} from './company'
import {dictionaries} from './dictionaries'
import {Example} from './example'
import {exportOrder} from './exportOrder'
import {exampleHistory} from './history'
import {materials} from './materials'
import {organisation} from './organisation'
import {colorCards, partners} from './partners'
import {examplePayments} from './payments'
import {examplePlans} from './plans'
import {examplePlanWork} from './planWork'
import {processes} from './processes'
import {examplePurchases} from './purchases'
import {exampleSales} from './sales'
import {exampleAwaited, exampleStock} from './stock'
import {exampleStyles} from './styles'
import {exampleWorkshop} from './workshop'

/** Each part enters its own records; later ones find those of earlier ones by name. */
const parts: ((example: Example) => void)[] = [
  accounts,
  dictionaries,
  processes,
  partners,
  colorCards,
  organisation,
  company,
  materials,
  examplePurchases,
  examplePayments,
  exampleStyles,
  exampleHistory,
  exportOrder,
  examplePlans,
  examplePlanWork,
  exampleWorkshop,
  exampleStock,
  exampleAwaited,
  exampleSales,
]

export function seed(house: House) {
  const example = new Example(house)
  for (const part of parts) part(example)
}
