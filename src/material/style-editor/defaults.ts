import {messageOf} from '@/component/dialogs/busy'
import {DateUtils} from '@/core/date'
import {fractionOf} from '@/core/material/arithmetic'
import {appStorage} from '@/core/storage'

/** What the next new style begins with, as the last one was saved: whether it is knitted, and the losses in percent. */
type Defaults = {produceMethod: string; fabricLoss: string; accessoriesLoss: string}

const keys: Record<keyof Defaults, string> = {
  produceMethod: 'matEdit-produceMethod',
  fabricLoss: 'FabriAttritionValue',
  accessoriesLoss: 'AccessoriesAttritionValue',
}

/** As a style would be read. */
export async function freshStyle() {
  const load = (key: string) => appStorage.load<string>({key}).catch(() => '')
  const [productionType, fabricLoss, accessoriesLoss] = await Promise.all([
    load(keys.produceMethod),
    load(keys.fabricLoss),
    load(keys.accessoriesLoss),
  ])
  return {
    product: {
      productionType: productionType || '0',
      year: DateUtils.getYear(),
      overallAttrition: fabricLoss && fractionOf(fabricLoss),
      accessoriesOverallAttrition: accessoriesLoss && fractionOf(accessoriesLoss),
    },
  }
}

export function keepDefaults(values: Defaults) {
  for (const name of Object.keys(keys) as (keyof Defaults)[])
    appStorage.save({key: keys[name], data: values[name]}).catch(error => qxlog(`keepDefaults: ${messageOf(error)}`))
}
