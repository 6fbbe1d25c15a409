import type {House} from '../operation'
import {accounts} from './accounts'
import {dictionaries} from './dictionaries'
import {Example} from './example'
import {organisation} from './organisation'
import {colorCards, partners} from './partners'
import {processes} from './processes'

/** Each part enters its own records; later ones find those of earlier ones by name. */
const parts: ((example: Example) => void)[] = [accounts, dictionaries, processes, partners, colorCards, organisation]

export function seed(house: House) {
  const example = new Example(house)
  for (const part of parts) part(example)
}
