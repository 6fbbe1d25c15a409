/*
 * Runs the print service that startEngine returns against simulated printers, in fake time. A test
 * sets how the printers will behave (fates, writeMilliseconds, status, inReach), adds tasks and
 * moves the clock on; then it compares task states, the news in changes, the bytes on paper, the
 * sizes of the writes and the posts to the server. Fake timers stand still unless a test advances
 * them or polls with vi.waitFor, so a print that takes time is started first, the clock moved next
 * and the promise awaited last.
 */
import {toBase64, toGb18030} from 'print-module/engine/bytes'
import {PrintLogUtl} from 'print-module/engine/log'
import {BTType, type PrintTask, TcpContentType} from 'print-module/engine/types'
import {afterEach, beforeEach, describe, expect, test, vi} from 'vitest'
import {billOf, startEngine, taskOf} from './engine'

const {bill, barcode, vktBarcode, base64Cmd} = TcpContentType
const {BLE, SPP} = BTType
const accepts = async () => ({data: {result: true}})
/**
 * Paper holds GB18030 bytes, in which 裤 takes two, so a byte lost or doubled between two writes
 * shows up as different text.
 */
const textOf = (bytes: Uint8Array) => new TextDecoder('gb18030').decode(bytes)

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  // The log's switch and sink belong to the class, not to one engine. The test that turns them on
  // would leave them on for all later ones.
  PrintLogUtl.setDebug(false)
  vi.useRealTimers()
})

/**
 * 150 characters of two bytes each are 300 bytes in GB18030, which the rows below expect as 120 +
 * 120 + 60.
 */
const text = '裤'.repeat(150)
// The sizes of a row add up to the bytes sent, and the cut depends on the connection, the content
// type and the printer type together. The same bill of 400 bytes goes whole to 460, in 182s to 610
// and in 120s to 440. Over SPP a bill is cut at 4096 (4096 + 4096 + 808 = 9000), while a barcode
// of that length goes in one write. For base64Cmd the decoded bytes count, not the longer Base64
// text.
test.each<[BTType, PrintTask['contentType'], number, string, number[]]>([
  [BLE, bill, 610, billOf('x'.repeat(400)), [182, 182, 36]],
  [BLE, bill, 460, billOf('x'.repeat(400)), [400]],
  [BLE, bill, 440, billOf('x'.repeat(400)), [120, 120, 120, 40]],
  [SPP, bill, 360, billOf('x'.repeat(9000)), [4096, 4096, 808]],
  [BLE, barcode, 460, text, [120, 120, 60]],
  [BLE, vktBarcode, 460, `<main><data>${text}</data></main>`, [120, 120, 60]],
  [BLE, base64Cmd, 460, toBase64(toGb18030(text)), [120, 120, 60]],
  [SPP, barcode, 360, 'x'.repeat(9000), [9000]],
])('over %s a %s for printer type %s goes in pieces that it takes, one after another', async (...row) => {
  const [btType, contentType, printerType, content, sizes] = row
  const {svc, printers, changes} = await startEngine({btType})
  printers.writeMilliseconds = 30 // a write that didn't wait for the one before is refused
  const printed = svc.addPrintTask(taskOf('1', {contentType, content, printerType}))
  // The longest rows need four writes of 30 ms, 120 ms in all, so 200 ms lets each row finish.
  await vi.advanceTimersByTimeAsync(200)
  await printed
  expect(printers.sizes()).toEqual(sizes)
  expect(changes).toEqual(['1 add', '1 printing', '1 success'])
  // Only the rows that print the Chinese text are compared by content; for the rows made of x the
  // sizes say enough.
  if (contentType !== bill && content !== 'x'.repeat(9000)) expect(textOf(printers.paper())).toBe(text)
})

describe('a failed print', () => {
  test('the server is offered the printer’s tasks until it refuses one; the rest fails with it', async () => {
    // The third call would find this array empty. The check for two posts below shows that it
    // isn't made: after one refusal the server isn't asked about the next task.
    const answers = [true, false]
    const post = async () => ({data: {result: answers.shift()}})
    const {svc, host, printers, changes} = await startEngine({}, {post})
    // One fate is used up by one attempt. Task 1 meets the refusal, so printer B still connects.
    printers.fates.connect = ['refuses']
    const tasks = [taskOf('1'), taskOf('b', {deviceId: 'B'}), taskOf('2'), taskOf('3')]
    const runs = tasks.map(task => svc.addPrintTask(task))
    // Only the call that started the run rejects. The others resolve even if their task failed, so
    // a caller has to read the task's state.
    await expect(runs[0]).rejects.toThrow('connect refuses')
    await Promise.all(runs.slice(1)) // they were over at once
    // Task 1 counts as printed because the server took it, 2 was refused by the server, and 3
    // failed along with it.
    expect(tasks.map(({state}) => state)).toEqual(['success', 'success', 'fail', 'fail'])
    // The first four entries are the adds. None of A's tasks is ever told as printing, because the
    // connection failed before.
    expect(changes.slice(4).filter(change => !change.startsWith('b'))).toEqual(['1 success', '2 fail', '3 fail'])
    expect(svc.getFailPrintTasks()).toEqual(tasks.slice(2))
    expect(host.posts).toHaveLength(2)
    expect(tasks[2].stateMsg).toBe('蓝牙已断开连接，尝试重启打印机。')
    // Compared in full, so a field added to the request or left out of it fails here.
    expect(host.posts[0]).toEqual({
      url: 'https://print.test/api.do',
      params: {
        apiKey: 'qz-print-schedule-rePrint',
        jsonParam: {
          ...{globalId: '1', contentType: barcode, content: '1.', macOrName: 'A'},
          ...{sn: 'HF1', clientDeviceNo: '9', sessionId: 'secret'},
        },
      },
    })
  })

  test('another printer goes on while the server has it printed elsewhere; it stands in the list at once', async () => {
    // Each request puts the resolver of its own promise here, so the test decides when the server
    // answers.
    let answer = (_: object) => {}
    const {svc, printers} = await startEngine({}, {post: () => new Promise(done => (answer = done))})
    printers.fates.connect = ['refuses']
    const [own, next, other] = [taskOf('1'), taskOf('2'), taskOf('3', {deviceId: 'B'})]
    const listed: number[] = []
    // Notes how long the failed list is at the moment the news arrives. [1, 2] below means that a
    // task is in the list before anyone hears that it failed.
    svc.printCallBack.refreshPrintTask = ({state}) => state === 'fail' && listed.push(svc.getFailPrintTasks().length)
    const run = Promise.allSettled([own, next, other].map(task => svc.addPrintTask(task)))
    await vi.waitFor(() => expect(other.state).toBe('success'))
    // Both still wait: the first for the server's answer, the second for what becomes of the
    // first.
    expect([own.state, next.state]).toEqual(['add', 'add'])
    // One answer settles both tasks. A second request would wait on a new promise that nobody
    // resolves, and the await below would hang.
    answer({data: {result: false}})
    await run
    expect([own.state, next.state, listed]).toEqual(['fail', 'fail', [1, 2]])
  })

  test('as long as another phone is at it the server is asked again; without an answer nobody says that nothing came out', async () => {
    const [lost, busy] = [new Error('lost'), {result: false, isPrinting: true}]
    // Task 1 uses up the first two answers and task 2 the next five. Task 3 gets the last busy,
    // and from then on each request is lost.
    const answers = [lost, {result: true}, busy, busy, lost, busy, {result: true}, busy]
    const post = async () => {
      const data = answers.shift() ?? lost
      if (data instanceof Error) throw data
      return {data}
    }
    const {svc, host, printers} = await startEngine({}, {post})
    const tasks = ['1', '2', '3'].map(id => taskOf(id))
    for (const task of tasks) {
      // Set anew for each task, as the attempt before has used the refusal up.
      printers.fates.connect = ['refuses']
      const run = svc.addPrintTask(task).catch(() => {})
      // Long enough in fake time for all repeated questions and the pauses between them.
      await vi.advanceTimersByTimeAsync(60_000)
      await run
    }
    const asked = host.posts.map(({params}) => params.jsonParam as PrintTask & {isPrinting?: boolean})
    // The quantifier belongs to the 3 alone: two requests for task 1, five for task 2 and six for
    // task 3, 13 in all.
    expect(asked.map(({globalId}) => globalId).join('')).toMatch(/^11222223{6}$/)
    // Whoever only waits sends nothing that could be printed once more.
    const isWhole = ({content, isPrinting}: (typeof asked)[0]) => !!content && !isPrinting
    // A request that was merely lost is repeated whole, as for task 1. Once the server has said
    // that the task is being printed, the following ones carry no content, even after an answer
    // was lost in between: four for task 2, five for task 3.
    expect(asked.map(one => (isWhole(one) ? one.globalId : '-')).join('')).toBe('112----3-----')
    expect(tasks.map(({state}) => state)).toEqual(['success', 'success', 'fail'])
    // The reason comes first, then on a new line the warning that a part may be printed already
    // and that someone should look at the printer before printing again.
    expect(tasks[2].stateMsg).toMatch(/^蓝牙已断开.*\n.*可能已打印了一部分。请先到打印机旁看看/)
  })

  test('one that must not go elsewhere, or that nobody can read, stays here; both can be printed again', async () => {
    const {svc, host, printers} = await startEngine({}, {post: accepts})
    // The cast lets a content type through that the engine has no way to print.
    const unreadable = taskOf('1', {contentType: 'pdf' as TcpContentType})
    const own = taskOf('2', {reTry: false})
    const last = taskOf('3')
    printers.fates.connect = ['refuses']
    await Promise.allSettled([unreadable, own, last].map(task => svc.addPrintTask(task)))
    expect(svc.getFailPrintTasks()).toEqual([unreadable, own])
    expect(unreadable).toMatchObject({state: 'fail', stateMsg: '不兼容的 contentType'})
    // The one post is for the last task. Neither the unreadable one nor the one with reTry false
    // was offered to the server.
    expect(host.posts).toHaveLength(1)
    expect([last.state, printers.paper()]).toEqual(['success', new Uint8Array()])

    // An unknown id must neither throw nor disturb the list.
    svc.rePrintTaskById('nobody knows this one')
    svc.rePrintTaskById(own.taskId ?? '')
    // The old message goes at once, before the new attempt has an outcome.
    expect(own).not.toHaveProperty('stateMsg')
    // The reprint returns no promise to wait for, so its end is polled. The refusal is used up by
    // now, and the printer connects.
    await vi.waitFor(() => expect(own.state).toBe('success'))
    expect(svc.getFailPrintTasks()).toEqual([unreadable])
  })

  test('labels go one by one, the same bytes, and each that was taken is told', async () => {
    const label = (no: number) => `! 0 200 200 320 1\r\nT 24 0 0 0 裤${no}\r\nPRINT\r\n`
    // END follows the last label without being one. Three writes are expected below, so it travels
    // with the third.
    const content = `${label(1)}${label(2)}${label(3)}END\r\n`
    for (const btType of [SPP, BLE]) {
      const {svc, printers} = await startEngine({btType})
      const taken: number[] = []
      // onTaken gets the running total, not the number of labels in that write.
      const task = taskOf('1', {content, reTry: false, onTaken: count => taken.push(count)})
      await svc.addPrintTask(task)
      expect([textOf(printers.paper()), taken]).toEqual([content, [1, 2, 3]])
      expect(printers.sizes()).toHaveLength(3)
      // The third label is refused, so the same list grows by 1 and 2 only.
      printers.fates.write = ['works', 'works', 'refuses']
      await svc.addPrintTask(task).catch(() => {})
      expect([task.state, taken]).toEqual(['fail', [1, 2, 3, 1, 2]])
    }
  })

  test('of many labels that broke off nothing is printed elsewhere: the first ones are out already', async () => {
    const {svc, host, printers} = await startEngine({}, {post: accepts})
    // One refusal for the first write of each task, so both fail at the same point.
    printers.fates.write = ['refuses', 'refuses']
    const label = '! 0 200 200 320 1\r\nT 24 0 0 0 A\r\nPRINT\r\n'
    const [many, one] = [taskOf('1', {content: label + label}), taskOf('2', {content: label})]
    for (const task of [many, one]) await svc.addPrintTask(task).catch(() => {})
    // The number of labels makes the difference: the task with two fails here without a request,
    // the one with a single label is taken by the server.
    expect([many.state, one.state]).toEqual(['fail', 'success'])
    expect(host.posts).toHaveLength(1)
  })

  test('a host that stumbles over the news does not make a printed task a failed one', async () => {
    const {svc, host} = await startEngine({}, {post: accepts})
    // Throws at every piece of news, from the adding to the success. The task must still leave the
    // queue, stay out of the failed list and not be offered to the server.
    svc.printCallBack.refreshPrintTask = () => {
      throw new Error('no window')
    }
    await svc.addPrintTask(taskOf('1'))
    expect([svc.getPrintTask(), svc.getFailPrintTasks(), host.posts]).toEqual([[], [], []])
  })

  test('no log line holds a session', async () => {
    const lines: string[] = []
    PrintLogUtl.setDebug(true, line => lines.push(line))
    // The secret hides in several shapes: keys in different case, a password, JSON inside a JSON
    // string, where the quotes are escaped, and a query parameter.
    const user = {sessionid: 'secret', pwd: 'secret'}
    const texts = [JSON.stringify({sessionId: 'secret', more: JSON.stringify(user)}), 'https://x/?sessionId=secret&a=1']
    const post = async () => ({data: {result: false, user, texts}})
    const {svc, printers} = await startEngine({}, {post})
    printers.fates.write = ['refuses']
    await svc.addPrintTask(taskOf('1')).catch(() => {})
    // Proves that the request was logged at all; without it an empty log would pass the next
    // check.
    expect(lines.join('\n')).toContain('重打请求url https://print.test/api.do 参数 {"globalId":"1"')
    expect(lines.join('\n')).not.toContain('secret')
  })
})

test('a printer that can’t print says so before it takes anything; a bill that nobody can read fails alone', async () => {
  const {svc, printers} = await startEngine()
  const printerType = 460
  // In order: XML that breaks off, a good bill with a line break after it, and a bill with nothing
  // in it.
  const [broken, good, empty] = [`<main><row>QQ`, `${billOf('A')}\n`, '<main/>'].map((content, i) =>
    taskOf(`${i}`, {contentType: bill, content, printerType, reTry: false}),
  )
  await Promise.allSettled([broken, good, empty].map(task => svc.addPrintTask(task)))
  expect([broken, good, empty].map(({state}) => state)).toEqual(['fail', 'success', 'fail'])
  expect([broken, empty].map(({stateMsg}) => stateMsg)).toEqual(['单据内容有误，无法打印', '没有可打印的内容'])

  // Empties the paper, so that the check below sees only what the next task writes.
  printers.written = []
  // With this status the task fails for want of paper before its content is written.
  printers.status = 2
  const waiting = taskOf('2', {printerType, reTry: false})
  await svc.addPrintTask(waiting).catch(() => {})
  expect([waiting.stateMsg, printers.written]).toEqual(['打印机缺纸，请装好纸后重试', []])
})

test('a printer that is full of tickets is slow to answer; one that has had none is stuck', async () => {
  const {svc, printers} = await startEngine()
  printers.status = undefined // it takes the question like anything else
  // Prints one ticket with the given write time, allows it 20 s of fake time and returns the state
  // it ends in.
  const print = async (globalId: string, writeMilliseconds: number) => {
    printers.writeMilliseconds = writeMilliseconds
    const task = taskOf(globalId, {printerType: 460})
    const run = svc.addPrintTask(task).catch(() => {})
    await vi.advanceTimersByTimeAsync(20_000)
    await run
    return task.state
  }
  const fast = taskOf('1', {printerType: 460})
  const first = svc.addPrintTask(fast)
  // The first ticket goes out quickly, which gives the printer something to be busy with.
  await vi.advanceTimersByTimeAsync(1000)
  await first
  // A write of 5 s is put up with here, because the printer has just had a ticket.
  expect(await print('2', 5000)).toBe('success')
  // After another 20 s without work the same 5 s count as a printer that is stuck.
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await print('3', 5000)).toBe('fail')
})

test('a test page waits until the bill is out', async () => {
  const {svc, printers} = await startEngine({btType: BLE})
  printers.writeMilliseconds = 30
  const printed = svc.addPrintTask(taskOf('1', {content: 'x'.repeat(300)}))
  // The first write lasts until 30 ms, so the test page is asked for in the middle of it.
  await vi.advanceTimersByTimeAsync(10)
  const tested = svc.printTest({id: 'A'})
  await vi.advanceTimersByTimeAsync(500)
  await Promise.all([printed, tested])
  // 300 bytes of the ticket, then the 18 of the test page. Had it not waited, its 18 would stand
  // further forward or its write would be refused.
  expect(printers.sizes()).toEqual([120, 120, 60, 18])
})

test('a printer without paper is waited for; one that is dead is given up, and no other has to wait for it', async () => {
  const {svc, printers} = await startEngine()
  printers.writeMilliseconds = 60_000 // refilled a minute later
  const [refilled, dead, other] = [taskOf('1'), taskOf('2', {reTry: false}), taskOf('3', {deviceId: 'B'})]
  const run = Promise.allSettled([refilled, dead, other].map(task => svc.addPrintTask(task)))
  printers.fates.write = ['works', 'stalls']
  await vi.advanceTimersByTimeAsync(60_000)
  expect(refilled.state).toBe('success')
  // The dead task has to be given up within these five minutes; otherwise the await of the run
  // would never end.
  await vi.advanceTimersByTimeAsync(5 * 60_000)
  await run
  expect([dead.state, other.state]).toEqual(['fail', 'success'])
  expect(printers.connected).toEqual(new Set(['B'])) // nothing of it comes out later
})

test('a ticket for a printer that is just being connected waits until the printer has its password', async () => {
  const {svc, host, printers} = await startEngine()
  printers.inReach = [{id: 'A', name: 'XT423-1'}]
  printers.writeMilliseconds = 30
  // The spy calls through, so the connection is really made and also counted.
  const connect = vi.spyOn(host.spp, 'connectToDevice')
  const connected = svc.connect('A')
  // The connection is still being set up at 10 ms, as its first write takes 30 ms.
  await vi.advanceTimersByTimeAsync(10)
  const printed = svc.addPrintTask(taskOf('1'))
  await vi.advanceTimersByTimeAsync(100)
  await Promise.all([connected, printed])
  // The password comes first, then the ticket's own text. The single connection shows that the
  // print joined the one under way instead of opening another.
  expect(textOf(printers.paper())).toBe('8888881.')
  expect(connect).toHaveBeenCalledTimes(1)
})

/** Three writes over Bluetooth LE, one over classic Bluetooth. */
const ticket = (i: number) => `${i}`.padStart(3, '0').repeat(100)

// A fate belongs to one write, and a ticket of 300 bytes takes three over BLE (120, 120, 60). The
// third fate is therefore the end of ticket 0, the fourth and fifth fall into ticket 1. Over SPP
// each fate is a whole ticket. The last column lists the tickets that must fail.
test.each([
  ['after the first job', BLE, ['works', 'works', 'dropsAfter'], []],
  ['after the first job', SPP, ['dropsAfter'], []],
  ['in the middle of the second', BLE, ['works', 'works', 'works', 'works', 'drops'], [1]],
  ['between two writes of the second', BLE, ['works', 'works', 'works', 'dropsAfter'], [1]],
  ['in the middle of the second', SPP, ['works', 'drops'], [1]],
] as const)('100 tickets while the connection drops %s (%s): none is lost or doubled', async (...row) => {
  const [, btType, fates, broken] = row
  // The server refuses, so a broken ticket stays failed instead of being counted as printed
  // elsewhere.
  const {svc, host, printers} = await startEngine({btType}, {post: async () => ({data: {result: false}})})
  printers.fates.write = [...fates]
  const tasks = Array.from({length: 100}, (_, i) => taskOf(`${i}`, {content: ticket(i)}))
  await Promise.allSettled(tasks.map(task => svc.addPrintTask(task)))
  expect(tasks.flatMap(({state}, i) => (state === 'success' ? [] : i))).toEqual(broken)
  expect(svc.getFailPrintTasks().map(({globalId}) => Number(globalId))).toEqual(broken)
  expect(host.posts).toHaveLength(broken.length)

  const whole = tasks.filter(({state}) => state === 'success').map(({content}) => content)
  const paper = textOf(printers.paper())
  const end = broken.length ? '\r\n\x1b@' : '' // of the line that may have stopped halfway
  // What is on paper beyond the whole tickets and the end sequence can only be the beginning of
  // ticket 1.
  const rest = paper.length - [...whole, end].join('').length
  expect(rest).toBeLessThan(ticket(1).length) // what had come out before the connection broke
  // The order matters as well: ticket 0, the broken beginning if there is one, the end sequence,
  // then the other tickets. When nothing broke, ticket 1 is among those.
  expect(paper).toBe([whole[0], ticket(1).slice(0, rest), end, ...whole.slice(1)].join(''))
})

test('a thousand tasks for a printer that is gone fail one by one, heard by whoever started the run', async () => {
  const {svc, printers} = await startEngine({}, {post: async () => Promise.reject(new Error('offline'))})
  printers.inReach = []
  const runs = Array.from({length: 1000}, (_, i) => svc.addPrintTask(taskOf(`${i}`)))
  await expect(runs[0]).rejects.toThrow()
  await Promise.all(runs.slice(1))
  // The failed list keeps the order in which the tasks were added, 0 to 999.
  expect(svc.getFailPrintTasks().map(({globalId}) => Number(globalId))).toEqual(Array.from(runs.keys()))
})

test('a queue that is emptied during a print prints what comes after', async () => {
  const {svc, changes, printers} = await startEngine()
  printers.writeMilliseconds = 30
  const run = Promise.all(['1', '2'].map(id => svc.addPrintTask(taskOf(id))))
  // Ticket 1 is in the middle of its write and can't be taken back; ticket 2 still waits.
  await vi.advanceTimersByTimeAsync(10)
  svc.clearAllPrintTask()
  void svc.addPrintTask(taskOf('3'))
  await vi.advanceTimersByTimeAsync(100)
  await run
  expect(textOf(printers.paper())).toBe('1.3.')
  // Ticket 1 finishes although the queue was emptied, and 3 begins only after it. Ticket 2 is told
  // as failed but isn't kept for a reprint, as the empty list below shows.
  expect(changes).toEqual(['1 add', '2 add', '1 printing', '2 fail', '3 add', '1 success', '3 printing', '3 success'])
  expect(svc.getFailPrintTasks()).toEqual([])
})

describe('a printer is let go', () => {
  // A set keeps the order of insertion, so the printers are listed in the order in which they were
  // connected.
  const connected = ({printers}: {printers: {connected: Set<string>}}) => [...printers.connected]

  test('at once when nothing was printed, else 10 s after the last print', async () => {
    const engine = await startEngine()
    const {svc} = engine
    await svc.connect('A')
    svc.disconnect('A')
    await vi.advanceTimersByTimeAsync(0)
    expect(connected(engine)).toEqual([])

    await svc.addPrintTask(taskOf('1'))
    await vi.advanceTimersByTimeAsync(3000)
    // Asked for 3 s after the print, so 7 s remain.
    svc.disconnect('A')
    await vi.advanceTimersByTimeAsync(5000)
    // This print comes 8 s after the first. Without a new start the printer would go 2 s from
    // here, long before the 9999 ms below are over.
    await svc.addPrintTask(taskOf('2')) // the 10 s begin anew
    await vi.advanceTimersByTimeAsync(9999)
    expect(connected(engine)).toEqual(['A'])
    await vi.advanceTimersByTimeAsync(1)
    expect(connected(engine)).toEqual([])
  })

  test('not during a print: 10 s after the queue is empty, all that were asked for', async () => {
    const engine = await startEngine()
    const {svc, printers} = engine
    await svc.connect('B')
    printers.writeMilliseconds = 20_000
    void svc.addPrintTask(taskOf('1'))
    await vi.advanceTimersByTimeAsync(5000)
    svc.disconnect('A')
    svc.disconnect('B')
    // The print ends at 20 s, 15 s from here, and the wait of 10 s counts from then. B waits too,
    // although nothing was printed on it.
    await vi.advanceTimersByTimeAsync(15_000 + 9999)
    expect(connected(engine)).toEqual(['B', 'A'])
    await vi.advanceTimersByTimeAsync(1)
    expect(connected(engine)).toEqual([])
  })

  test('not while it is being connected: 10 s after that', async () => {
    const engine = await startEngine()
    const {svc, host, printers} = engine
    const {connectToDevice} = host.spp
    // The original function is taken out before it is replaced; looked up inside, it would call
    // itself. The connection now stands after 4 s.
    host.spp.connectToDevice = id => new Promise(done => setTimeout(() => done(connectToDevice(id)), 4000))
    void svc.connect('A')
    await vi.advanceTimersByTimeAsync(1000)
    svc.disconnect('A')
    // 3 s until the connection stands, then all but 1 ms of the 10 s.
    await vi.advanceTimersByTimeAsync(3000 + 9999)
    expect(printers.connected.has('A')).toBe(true)
    await vi.advanceTimersByTimeAsync(1)
    expect(connected(engine)).toEqual([])
  })
})

test.each([
  ['android', undefined, SPP],
  ['ios', undefined, BLE],
  ['android', BLE, BLE],
  ['ios', SPP, SPP],
] as const)('on %s with btType %s the way to printers is %s, once and for all', async (platform, btType, type) => {
  const {svc} = await startEngine({btType}, {platform})
  const {communicateSvc} = svc
  // A second init with the opposite type must change nothing, neither the type nor the
  // communication service.
  await svc.init({btType: type === BLE ? SPP : BLE})
  expect([svc.type, svc.communicateSvc]).toEqual([type, communicateSvc])
})
