import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {PrimaryButton} from '@/component/basics/primary-button'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {useLoading} from '@/component/screens/screen/useLoading'
import {ProcessApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {mayEnterProcesses, type ProcessDetail} from '../process/processDetailStore'
import {ProcessSheet} from '../processSheet'

@store
export class OrderedProcessSheetStore {
  process?: ProcessDetail[]
  /** In the order in which they were chosen. */
  selectedIds: number[] = []

  constructor(private produceApi: ProcessApi) {}

  async load() {
    const {data} = await this.produceApi.processList({pageSize: 0})
    this.show(data?.rows ?? [])
  }
  private show(processes: ProcessDetail[]) {
    // A step that was disabled since stays, until somebody takes it out.
    this.process = processes.filter(({id, flag}) => flag === 1 || this.selectedIds.includes(id))
  }
  setSelectedIds(ids: number[]) {
    this.selectedIds = [...ids]
  }
  toggle(id: number) {
    const {selectedIds} = this
    this.selectedIds = selectedIds.includes(id) ? selectedIds.filter(other => other !== id) : [...selectedIds, id]
  }
  get selectedItems() {
    return this.selectedIds.flatMap(id => this.process?.find(process => process.id === id) ?? [])
  }
}

type Props = {
  selectedIds?: number[]
  onCompletion: (processes: ProcessDetail[]) => void
  /** Told what is ticked so far. */
  onAddHandler?: (selectedIds: number[]) => void
  onClose: () => void
}

const Sheet = observer(({selectedIds = [], onCompletion, onAddHandler, onClose}: Props) => {
  const store = useLocalStore<OrderedProcessSheetStore>()
  useState(() => store.setSelectedIds(selectedIds))
  const {process, selectedItems} = store
  const {failure} = useLoading(store.load)
  return (
    <ProcessSheet
      title="请按顺序选择工序"
      processes={process}
      failure={failure}
      tile={item => {
        const place = selectedItems.indexOf(item) + 1
        const mark = item.flag !== 1 && {badge: '停用'}
        return {...mark, isChosen: place > 0, place: place || undefined, onPress: () => store.toggle(item.id)}
      }}
      onClose={onClose}
    >
      {onAddHandler && (
        <PrimaryButton
          title="新增"
          plain
          onPress={() => onAddHandler(store.selectedIds)}
          containerStyle={{width: 100}}
        />
      )}
      <PrimaryButton
        title="确认选择"
        // Before the processes have come none of them seems to be chosen.
        disabled={!process}
        onPress={() => onCompletion(selectedItems)}
        containerStyle={{flex: 1}}
      />
    </ProcessSheet>
  )
})

export const OrderedProcessSheet = withLocalStore(Sheet, OrderedProcessSheetStore)

/** Asks for processes in their order. Undefined when the sheet is closed, `adding` when the user wants a new process. */
export const pickProcesses = (selectedIds: number[]) =>
  openLayer<ProcessDetail[] | {adding: number[]}>(
    close => (
      <OrderedProcessSheet
        selectedIds={selectedIds}
        onCompletion={close}
        onAddHandler={mayEnterProcesses() ? adding => close({adding}) : undefined}
        onClose={close}
      />
    ),
    {maskClosable: false},
  )
