import {observer} from 'mobx-react-lite'
import {setPrintHost} from 'print-module/engine/host'
import {TamroPrintSvc} from 'print-module/engine/tamroPrintSvc'
import {type PrinterDevice, type PrintTask, TaskState, TcpContentType} from 'print-module/engine/types'
import {ScrollView} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Group} from '@/component/basics/group'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Tag} from '@/component/basics/tag'
import {busy} from '@/component/dialogs/busy'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {EmptyView} from '@/component/lists/empty-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useGlobalData} from '@/core/inject'
import {singletonStore} from '@/core/store'
import {appPrintHost} from '@/print/printHost'
import type {Examples} from './frame'
import {labels} from './printedLabels'

const engine = TamroPrintSvc.getInstance()

@singletonStore
class PrintingStore {
  printers: PrinterDevice[] = []
  isSearching = false
  private states: Record<string, TaskState | undefined> = {}

  /** A phone searches for some seconds, but a printer can be connected as soon as it is found. */
  async search() {
    if (this.isSearching) return
    this.setSearching(true)
    this.setPrinters([])
    try {
      setPrintHost(appPrintHost)
      await engine.init({product: 'gallery'}, {refreshPrintTask: this.refreshTask})
      await engine.startScan((_isFound, printers) => this.setPrinters(printers))
      if (!this.printers.length) throw new Error('附近没有打印机，请确认打印机已经开机')
    } finally {
      this.setSearching(false)
    }
  }
  private setSearching(isSearching: boolean) {
    this.isSearching = isSearching
  }
  private setPrinters(printers: PrinterDevice[]) {
    this.printers = printers
  }
  private refreshTask({taskId = '', state}: PrintTask) {
    this.states = {...this.states, [taskId]: state}
  }

  get connected() {
    return [...(engine.communicateSvc?.connectedDevices.values() ?? [])]
  }
  private get printer() {
    const [printer] = this.connected
    if (!printer) throw new Error('请先连接打印机')
    return printer
  }
  countOf(state: TaskState) {
    return Object.values(this.states).filter(one => one === state).length
  }

  /** One at a time, so that it is plain which one prints. */
  async connect(id: string) {
    for (const other of this.connected) if (other.id !== id) await engine.disconnectImmediately(other.id)
    await engine.connect(id)
  }
  async printTest() {
    await engine.printTest(this.printer)
  }
  async printLabels() {
    const {id: deviceId} = this.printer
    const {barcode: contentType} = TcpContentType
    await Promise.all(labels(20).map(content => engine.addPrintTask({content, contentType, deviceId, reTry: false})))
  }
}

const Printing = observer(() => {
  const store = useGlobalData(PrintingStore)
  const search = () => busy(() => store.search(), {quiet: true})
  const hasFound = store.printers.length > 0
  const {isSearching} = store
  return (
    <Page>
      <NavigationHeader
        titleItem="打印"
        rightItem={isSearching ? '正在搜索' : '重新搜索'}
        rightItemHidden={!hasFound}
        onRightItemClick={search}
      />
      <ScrollView contentContainerStyle={{flexGrow: 1, paddingBottom: 8}}>
        {hasFound ? <Found store={store} /> : <EmptyView desc={isSearching ? '正在搜索' : '先搜索附近的蓝牙打印机'} />}
      </ScrollView>
      <Footer>
        {hasFound ? (
          <>
            <PrimaryButton
              plain
              title="测试页"
              onPress={() => busy(() => store.printTest(), {success: '已发送到打印机'})}
              containerStyle={{flex: 1}}
            />
            <PrimaryButton
              title="打印20张标签"
              onPress={() => busy(() => store.printLabels(), {text: '正在打印', success: '打印成功'})}
              containerStyle={{flex: 2}}
            />
          </>
        ) : (
          <PrimaryButton key="search" title="搜索打印机" onPress={search} containerStyle={{flex: 1}} />
        )}
      </Footer>
    </Page>
  )
})

const queue = {
  等待打印: TaskState.add,
  正在打印: TaskState.printing,
  已打印: TaskState.success,
  打印失败: TaskState.fail,
}

const Found = observer(({store}: {store: PrintingStore}) => (
  <>
    <Group title="附近的打印机">
      {store.printers.map(({id, name}) => {
        const isConnected = store.connected.some(printer => printer.id === id)
        return (
          <FormEditCell
            key={id}
            title={name}
            value={isConnected ? <Tag text="已连接" tone="done" /> : undefined}
            placeholder="连接"
            arrowHidden={isConnected}
            onItemClick={isConnected ? undefined : () => void busy(() => store.connect(id), {text: '正在连接'})}
          />
        )
      })}
    </Group>
    <Group title="打印队列">
      {Object.entries(queue).map(([title, state]) => (
        <FormEditCell key={title} type="text" title={title} value={store.countOf(state)} subValue="张" />
      ))}
    </Group>
  </>
))

export const printing: Examples = {打印: Printing}
