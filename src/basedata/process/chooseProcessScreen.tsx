import {observer} from 'mobx-react-lite'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TileSection} from '@/component/choosers/tile-section'
import {TileSearch} from '@/component/choosers/tile-section/tileSearch'
import {busy} from '@/component/dialogs/busy'
import {enterName} from '@/component/dialogs/name-sheet'
import {ChoiceTabs} from '@/component/lists/choice-tabs'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {type At, useAt} from '@/component/screens/screen'
import {withLocalStore} from '@/core/inject'
import {GroupChoice} from '../groupChoice'
import {processTile} from '../processSheet'
import {ChooseProcessStore, type ProcessType} from './chooseProcessStore'
import {mayEnterProcesses, type ProcessDetail} from './processDetailStore'
import {ProcessLists} from './processLists'

const tabs: {key: ProcessType; title: string}[] = [
  {key: 'chooseProcessFlow', title: '选工序流'},
  {key: 'chooseProcess', title: '选工序'},
]
const titles: Record<string, string> = {flow: '选择工序流', noflow: '选择工序'}

function setUp({store, params: {flowFlag, selectedGroupId, selectedIds, chosen}}: At<ChooseProcessStore>) {
  if (flowFlag === 'noflow') store.processes.awaitIds(selectedIds)
  // One more is added to what the record has, also where that came from a flow.
  else chosen?.forEach(store.processes.choose)
  if (flowFlag === 'noflow' || (chosen?.length && !Number(selectedGroupId))) store.setProcessType('chooseProcess')
}

/** Chooses a record's processes. */
const ChooseProcess = observer(() => {
  const at = useAt<ChooseProcessStore>(setUp)
  const {store, params, close} = at
  async function confirm() {
    const handOver = async () => params.completionHandler?.(store.selection)
    if (await busy(handOver, {quiet: true})) close()
  }
  return (
    <Page>
      <NavigationHeader
        needHomeBackItem={false}
        titleItem={
          titles[params.flowFlag] ?? (
            <ChoiceTabs isTitle tabs={tabs} chosen={store.processType} onChoose={store.setProcessType} />
          )
        }
      />
      {store.processType === 'chooseProcess' ? (
        <Processes at={at} />
      ) : (
        <GroupChoice
          store={store.flows}
          given={params}
          nothing={
            titles[params.flowFlag]
              ? '还没有工序流程，请先到工作台的“工序管理”中添加'
              : '还没有工序流程，可以点上方的“选工序”，一道一道选'
          }
        />
      )}
      <Footer>
        <PrimaryButton title="确认选择" disabled={!store.isReady} onPress={confirm} containerStyle={{flex: 1}} />
      </Footer>
    </Page>
  )
})

export const ChooseProcessScreen = withLocalStore(ChooseProcess, ChooseProcessStore)

const Processes = observer(({at: {store, navigation}}: {at: At<ChooseProcessStore>}) => {
  const {processes} = store
  const reload = () => void busy(processes.fetchData)
  function chooseAdded(id?: number) {
    if (id) processes.awaitIds([id])
    reload()
  }
  async function add() {
    const added = await enterName({
      title: '添加工序',
      noun: '工序名称',
      maskClosable: false,
      save: processes.addProcess,
    })
    if (added) reload()
  }
  function copied(process: ProcessDetail) {
    processes.choose(process)
    reload()
  }
  const tileOf = (process: ProcessDetail) => {
    const place = processes.placeOf(process.id)
    return {
      ...processTile(process),
      ...(process.flag !== 1 && {badge: '停用'}),
      isChosen: place > 0,
      place: place || undefined,
      onPress: () => processes.toggle(process),
    }
  }
  return (
    <ProcessLists
      store={processes}
      onCopied={copied}
      onAdd={mayEnterProcesses() ? () => navigation.push('ProcessDetailScreen', {completionHandler: chooseAdded}) : add}
    >
      <TileSection
        head={
          <TileSearch
            text={() => processes.searchToken}
            onChangeText={processes.setSearchToken}
            onSearch={() => busy(processes.search)}
          />
        }
        tiles={[{key: 'add', adds: '添加工序', onPress: add}, ...(processes.process ?? []).map(tileOf)]}
      />
    </ProcessLists>
  )
})
