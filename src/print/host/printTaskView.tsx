import type {ShownTask} from 'print-module/service/shownTask'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Tag, type Tone} from '@/component/basics/tag'
import {TextButton} from '@/component/basics/text-button'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {EmptyView} from '@/component/lists/empty-view'
import {printing} from '@/print/printing'
import {useEvent} from './events'
import {ViewTitle} from './viewTitle'

const {svc} = printing
const allTasks = () => [...svc.printerTasks, ...svc.failePrinterTasks]

const states: Record<string, [text: string, tone: Tone]> = {
  printing: ['打印中...', 'running'],
  success: ['打印成功', 'done'],
  fail: ['打印失败', 'late'],
}

/** What is printed, waits to be printed, or has failed and can be printed again. */
export function PrintTaskView() {
  const [tasks, setTasks] = useState<ShownTask[]>(allTasks)
  const refresh = () => setTasks(allTasks())
  useEvent('reloadTaskInfoData', refresh)
  function clear() {
    svc.clearAllTask()
    svc.sendTaskNotify('打印任务为空', '3', false)
    refresh()
  }
  return (
    <View style={{flex: 1}}>
      <ViewTitle title="打印任务" action="清 除" onAction={clear} />
      <ScrollView>
        {!tasks.length && <EmptyView />}
        {tasks.map(task => (
          <Task key={task.taskId} task={task} onReprint={refresh} />
        ))}
      </ScrollView>
    </View>
  )
}

function Task({task, onReprint}: {task: ShownTask; onReprint: () => void}) {
  const {taskId = '', sceneId, sceneName, state = '', billNo = '', printDate} = task
  const [text, tone] = states[state] ?? ['等待打印', 'waiting']
  const hasNumber = String(sceneId) === '1' && billNo !== '' && Number(billNo) >= 0
  function reprint() {
    svc.rePrintTaskById(taskId)
    onReprint()
  }
  return (
    <Card style={{paddingLeft: r(12), paddingVertical: 8}}>
      <View style={{minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 8}}>
        <Txt size={15} bold>
          {sceneName}
        </Txt>
        <Tag text={text} tone={tone} />
        <View style={{flex: 1}} />
        {state === 'fail' && <TextButton title="重新打印" onPress={reprint} />}
      </View>
      {hasNumber && <Txt size={13}>{`批次: ${billNo}`}</Txt>}
      <Txt size={13}>{`时间: ${printDate}`}</Txt>
    </Card>
  )
}
