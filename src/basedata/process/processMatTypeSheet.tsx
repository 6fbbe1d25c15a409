import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {PrimaryButton} from '@/component/basics/primary-button'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {useLoading} from '@/component/screens/screen/useLoading'
import {ProcessApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import {ProcessSheet} from '../processSheet'
import type {ProcessDetail} from './processDetailStore'

/** Which of the factory's processes use up fabric, or accessories. */
@store
export class ProcessMatTypeStore {
  isFabric = true
  process?: (ProcessDetail & {checked: number})[]
  /** Those that were tapped; the others stay as they are on the server. */
  selectedIds: number[] = []

  constructor(private produceApi: ProcessApi) {}

  setIsFabric(isFabric: boolean) {
    this.isFabric = isFabric
  }
  private get bit() {
    return this.isFabric ? 1 : 2
  }
  async fetchData() {
    const {data} = await this.produceApi.processList({pageSize: 0, flag: 1})
    this.show(data?.rows ?? [])
  }
  private show(rows: ProcessDetail[]) {
    this.process = rows.map(row => ({...row, checked: (row.consumerMatTypeBit ?? 0) & this.bit ? 1 : 0}))
  }
  toggle(id: number) {
    this.process = this.process?.map(item => (item.id === id ? {...item, checked: 1 - item.checked} : item))
    if (!this.selectedIds.includes(id)) this.selectedIds = [...this.selectedIds, id]
  }
  async saveData() {
    const tapped = this.process?.filter(({id}) => this.selectedIds.includes(id)) ?? []
    const details = tapped.map(({id, checked}) => ({processId: id, checked}))
    await this.produceApi.batchSetProcessMatTypeList({jsonParam: {details, consumerMatTypeBit: this.bit}})
  }
}

type Props = {isFabric: boolean; onCompletion: () => void; onClose: () => void}

const Sheet = observer(({isFabric, onCompletion, onClose}: Props) => {
  const store = useLocalStore<ProcessMatTypeStore>()
  useState(() => store.setIsFabric(isFabric))
  const [isSaving, setSaving] = useState(false)
  const {failure} = useLoading(store.fetchData)
  const {process} = store
  const material = isFabric ? '面料' : '辅料'

  async function save() {
    setSaving(true)
    if (await busy(store.saveData, {success: '保存成功！', closes: true})) onCompletion()
    else setSaving(false)
  }
  return (
    <ProcessSheet
      title={`设置${material}工序`}
      hint={`请选择使用${material}的工序`}
      processes={process}
      failure={failure}
      tile={({id, checked}) => ({isChosen: checked === 1, onPress: () => store.toggle(id)})}
      onClose={onClose}
    >
      <PrimaryButton title="保存" disabled={!process || isSaving} onPress={save} containerStyle={{flex: 1}} />
    </ProcessSheet>
  )
})

export const ProcessMatTypeSheet = withLocalStore(Sheet, ProcessMatTypeStore)

/** Answers whether something was saved. */
export const setMatType = (isFabric: boolean) =>
  openLayer<boolean>(
    close => <ProcessMatTypeSheet isFabric={isFabric} onCompletion={() => close(true)} onClose={close} />,
    {maskClosable: false},
  )
