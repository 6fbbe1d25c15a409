/*
 * Fills a factory's database with example records. The seed function makes one Example for the
 * house and hands it to the parts one after another, so records entered by one part can be looked
 * up by name in the next. The order of the list is therefore a dependency order: colour cards need
 * the partners, and plan work needs the plans. The factory is marked as an example only after the
 * last part has run, so a part that throws leaves it unmarked.
 */
import type {House} from '../request/operation'
import {sql} from '../store/db'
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

/** With them the first purchase is entered without a way round by 仓库设置. */
export function firstWarehouses(house: House) {
  // The records go straight to the books here, while the parts mostly enter theirs through the
  // named operations of save and ask.
  const {books} = new Example(house)
  for (const [name, typeId] of Object.entries({面料仓: 1, 辅料仓: 2, 成品仓: 4}))
    books.save('inventory', {mainBean: {name, typeId}})
}

/** The example factory. */
export function seed(house: House) {
  const example = new Example(house)
  for (const part of parts) part(example)
  house.db.run(sql`update factory set isExample = 1`)
}
