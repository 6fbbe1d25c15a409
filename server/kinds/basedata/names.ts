import {Refusal} from '../../store/refusal'

/** Some names are handed out joined by commas, and taken apart there again. */
export function refuseComma(name: string) {
  if (name.includes(',')) throw new Refusal('名称中不能有英文逗号')
}
