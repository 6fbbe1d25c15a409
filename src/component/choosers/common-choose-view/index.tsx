import {openLayer} from '@/component/dialogs/overlay/layers'
import {type Adding, addOn} from '@/component/screens/screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {joinNames} from '@/core/names'
import {ChooseListView} from './chooseListView'
import {asChosen} from './choosers'
import type {ChosenRecord} from './commonChooseStore'
import {type CommonChooseOptions, CommonChooseView} from './commonChooseView'

export {ChooseListView} from './chooseListView'
export {type BaseDataSelectType, orHolding, provderTypeId} from './choosers'
export {ChooseSelectionStore} from './chooseSelectionStore'
export {type ChosenRecord, CommonChooseStore} from './commonChooseStore'
export {CommonChooseView} from './commonChooseView'
export {theOnly} from './theOnly'

type Options = {
  /** "选择" and what is chosen. */
  title: string
  /** What is chosen already: its id, or several with commas between them. */
  initialValue?: string | number
  /** Shows "新增"; called when the sheet has gone, with what was ticked until then. */
  addHandler?: (ticked: ChosenRecord[]) => void
  /** Whether a tap beside the sheet closes it. */
  maskClosable?: boolean
} & (
  | Pick<CommonChooseOptions, 'type' | 'queryCondition' | 'excludeIds' | 'initialNames' | 'hasDisabled'>
  | {data: readonly ChosenRecord[]}
)

/** A form to add what is lacking: the new record is the chosen one. Left without one, the choice goes on. */
type CanAdd = {add?: Adding}

/**
 * Asks for one record in a sheet from below, of the master data (`type`) or of the caller's own rows (`data`):
 * `const supplier = await chooseOne({type: 'fabricprovider', title: '选择供应商'})`. Undefined when the user gives none.
 */
export async function chooseOne({add, ...options}: Options & CanAdd): Promise<ChosenRecord | undefined> {
  if (!add) return choose<ChosenRecord>(options, false)
  let wantsNew = false
  const chosen = await choose<ChosenRecord>({...options, addHandler: () => (wantsNew = true)}, false)
  if (!wantsNew) return chosen
  const added = await addOn(appNavigation, add)
  if (!added) return chooseOne({add, ...options})
  return 'type' in options ? asChosen(options.type, added) : added
}

/** The same for several records; none ticked is an empty list. One that was added is ticked in the list, which opens again. */
export async function chooseMany({add, ...options}: Options & CanAdd): Promise<ChosenRecord[] | undefined> {
  if (!add || !('type' in options)) return choose<ChosenRecord[]>(options, true)
  let before: ChosenRecord[] | undefined
  const chosen = await choose<ChosenRecord[]>({...options, addHandler: ticked => (before = ticked)}, true)
  if (!before) return chosen
  const added = await addOn(appNavigation, add)
  const ticked = added ? [...before, asChosen(options.type, added)] : before
  const [initialValue, initialNames] = [ticked.map(({id}) => id).join(), joinNames(ticked.map(({name}) => name))]
  return chooseMany({...options, add, initialValue, initialNames})
}

async function choose<T>({maskClosable = true, addHandler, ...options}: Options, multipleSelect: boolean) {
  let ticked: ChosenRecord[] | undefined
  const chosen = await openLayer<T>(
    close => {
      const add = (until: ChosenRecord[]) => {
        ticked = until
        close()
      }
      const list = {selfSize: true, multipleSelect, onClose: close, addHandler: addHandler && add}
      return 'data' in options ? <ChooseListView {...options} {...list} /> : <CommonChooseView {...options} {...list} />
    },
    {maskClosable},
  )
  if (ticked) addHandler?.(ticked)
  return chosen
}
