import type {ChosenRecord} from '@/component/choosers/common-choose-view'
import {askedTogether} from '@/component/screens/scan-camera/askedTogether'
import {repeated, type ScanAnswer, type ScanStore} from '@/component/screens/scan-camera/scanStore'
import {type Answered, ProduceApi} from '@/core/api'
import {grouped} from '@/core/grouped'
import {numberUtil} from '@/core/numberUtil'
import {refusedOf} from '@/core/request/errors'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {plainNumber} from '@/core/typedNumber'

type Process = {id: number; name: string}
/** Who has pieces of a bundle's colour and size outside, and for what. */
type Outside = {name: string; processName: string; num: number}
/**
 * `processes` are those that are open to it by the bills. It may be back before its receipt is entered: then others are
 * `possible`, too, and `outside` says who has its pieces by the bills.
 */
type Bundle = Answered<'bundle'> & {processes?: Process[]; possible?: Process[]; outside?: Outside[]}

/** A bundle on the list, by its ticket. */
export type ScannedBundle = {
  /** The code as it was read. */
  originInfo: string
  id: number
  packageNo: string
  productId?: number | null
  /** Who had it for what when it was scanned: only his work is handed in. */
  seen: {workerId?: number | null; processId?: number | null}
  /** Two plans of one style both have a bundle 1-1. */
  plan?: string
  /** Those for which it can be handed out: several where one of them was done partly outside. */
  processes: Process[]
  /** For these it is here by the bills: whoever has it in his hands hands it out for the others all the same. */
  open: Process[]
  outside: Outside[]
  /** Bundles of one plan, colour and size have the same pieces outside. */
  cell: string
  /** What is done with it next; of one that comes back what was, and by whom. */
  work: string
  code?: string
  spec1?: string
  spec2?: string
  /** As many pieces as it has. */
  totalNum: number
  /** The good ones. */
  num: number
  defectNum?: number
  /** So many were defective when it was scanned: they stay so unless another number is entered. */
  defectsBefore: number
}

const rowOf = (originInfo: string, bundle: Bundle, isReturn: boolean): ScannedBundle => {
  const {id, packageNo, productId, num, defectNum: defectsBefore = 0, qzCaption} = bundle
  const {processes: open = [], possible = [], outside = []} = bundle
  const {productId: code, spec1Id: spec1, spec2Id: spec2, producePlanId: plan} = qzCaption ?? {}
  const processes = isReturn ? [] : possible
  const work = isReturn
    ? [qzCaption?.workerId, qzCaption?.currentProcessId].filter(Boolean).join(' · ')
    : processes.map(({name}) => name).join('或')
  return {
    ...{originInfo, id, packageNo, productId, processes, code, spec1, spec2, plan},
    ...{num, defectsBefore, defectNum: defectsBefore || undefined, totalNum: numberUtil.plus(num, defectsBefore)},
    ...{work, cell: [bundle.producePlanId, bundle.spec1Id, bundle.spec2Id].join('_')},
    ...{open, outside},
    seen: {workerId: bundle.workerId, processId: bundle.currentProcessId},
  }
}

/** "按单据裁片还在外面（鸿运车缝厂 车缝80件）" */
export function whereOf(outside: Outside[]) {
  const places = [...grouped(outside, ({name, processName}) => `${name} ${processName}`)].map(
    ([place, pieces]) => `${place}${sum(pieces.map(({num}) => num))}件`,
  )
  return `按单据${places.length ? `裁片还在外面（${places.join('、')}）` : '没有等待加工的裁片'}`
}

const common = (some: Process[], others: Process[]) => some.filter(({id}) => others.some(other => other.id === id))

const refused = (text: string, spoken?: string): ScanAnswer => ({text, spoken, isGood: false})

/** In whose hands a bundle is. */
const [waiting, handedOut, done] = [0, 1, 2]

type HandOut = {packageIds: number[]; workerId: number; processId?: number; anyway?: number}
type HandIn = {packageId: number; qualityNum: number; defectNum?: number}
type Content = {jsonParam: HandOut | HandIn[]; instead?: number[]; done?: number[]}

/** What is done with each bundle. */
const worksOf = (sent: Content['jsonParam']) =>
  new Map(
    Array.isArray(sent)
      ? sent.map(line => [line.packageId, JSON.stringify(line)])
      : sent.packageIds.map(id => [id, `${sent.workerId} ${sent.processId}`]),
  )

/** Hands bundles to one worker, or takes them back, whoever had them. */
@store
export class CutSheetPackScanStore {
  isReturn = false
  /** The newest first. */
  source: ScannedBundle[] = []
  /** Who gets them, and for what. */
  worker?: ChosenRecord & {process?: Process}
  isSaving = false
  private saveKey = new SaveKey()
  private infoOf = askedTogether<Bundle | null>(
    shortLink => this.produceApi.packageInfo({shortLink}),
    shortLinks => this.produceApi.packageInfos({shortLinks}),
  )
  private sent?: Content
  /** What the server had done though its answer was lost, by bundle. */
  private done = new Map<number, {work: string; stepId: number}>()
  /** As they were when they were scanned. */
  private known = new Map<number, Bundle>()

  constructor(private produceApi: ProduceApi) {}

  setReturn(isReturn: boolean) {
    this.isReturn = isReturn
  }
  get mode() {
    return this.isReturn ? '交' : '分'
  }
  /** Whoever hands bundles out sees nothing of their flawed pieces: the rows add up to it. */
  get totalNum() {
    return sum(this.source.map(({num, totalNum}) => (this.isReturn ? totalNum : num)))
  }
  /** What one worker could do on all of them. */
  get processes() {
    return this.source.map(row => row.processes).reduce(common, this.source[0]?.processes ?? [])
  }
  /** Whether one of them may have been outside or not. */
  get isUnclear() {
    return this.source.some(({processes}) => processes.length > 1)
  }
  /** What the bills say against handing out some of them: bills are entered late. */
  get doubt() {
    const {process} = this.worker ?? {}
    const rows = this.isReturn ? [] : this.source.filter(({open}) => !open.some(({id}) => id === process?.id))
    if (!rows.length) return undefined
    const outside = [...new Map(rows.map(({cell, outside}) => [cell, outside])).values()].flat()
    const pieces = sum(rows.map(({num}) => num))
    return `有${rows.length}包共${pieces}件，${whereOf(outside)}。确认这些包在手里，仍要分给工人吗?`
  }
  /** Whether the server may have done something that no list shows yet. */
  get isUnsure() {
    return this.saveKey.isUnsure
  }
  isKnown(code: string) {
    return this.source.some(({originInfo}) => originInfo === code)
  }

  async read(code: string, inTurn?: () => Promise<void>): Promise<ScanAnswer> {
    const data = await this.infoOf(code)
    // The first one says of which style the others have to be.
    await inTurn?.()
    return data ? this.add(code, data) : refused('无效的菲票')
  }
  private add(code: string, scanned: Bundle): ScanAnswer {
    // What a save without an answer has done with it is no reason to refuse it: left out, it would be taken back.
    const bundle = ((this.isUnsure || this.done.size > 0) && this.known.get(scanned.id)) || scanned
    const before = this.source.find(({id}) => id === bundle.id)
    if (before) return repeated(before.originInfo)
    const refusal = this.isReturn ? refusalToReturn(bundle) : this.refusalToHandOut(bundle)
    if (refusal) return {...refusal, title: `${bundle.qzCaption?.productId} - ${bundle.packageNo}`}
    this.known.set(bundle.id, bundle)
    this.source = [rowOf(code, bundle, this.isReturn), ...this.source]
    return {text: '扫码成功', isGood: true}
  }
  /** All go to one worker for one process. */
  private refusalToHandOut(bundle: Bundle) {
    const {productId, produceFlag, qzCaption} = bundle
    const {possible: processes = []} = bundle
    const [first] = this.source
    const {process} = this.worker ?? {}
    if (first && first.productId !== productId) return refused('扫码失败，请扫相同款号的包', '扫码失败请扫相同款号的包')
    if (produceFlag === handedOut) return refused(`已由${qzCaption?.workerId}领走`)
    if (produceFlag === done) return refused('已完成全部工序')
    if (!processes.length) return refused('生产计划没有工序')
    if (first && !common(process ? [process] : this.processes, processes).length)
      return refused('扫码失败，请扫相同工序的包', '扫码失败请扫相同工序的包')
    return undefined
  }

  /** Who was chosen for some bundles is not meant for the next ones. */
  remove(...ids: number[]) {
    this.source = this.source.filter(row => !ids.includes(row.id))
    if (!this.source.length) this.worker = undefined
  }
  /** Nothing is left to be done with them. */
  private drop(ids: number[]) {
    this.remove(...ids)
    for (const id of ids) for (const kept of [this.done, this.known]) kept.delete(id)
  }
  setWorker(worker: ChosenRecord, process = this.processes[0]) {
    this.worker = {...worker, process}
  }

  /** Of what was typed; nothing, or 0, takes the flaws back. Fails with the message for the user. */
  setDefect(id: number, typed: string) {
    const row = this.source.find(row => row.id === id)
    if (!row) return
    const defectNum = Number(typed.trim() ? plainNumber(typed) : 0)
    if (!Number.isInteger(defectNum) || defectNum < 0) throw new Error('数量输入有误!')
    if (defectNum > row.totalNum) throw new Error(`次品数不能大于总数 ${row.totalNum}`)
    row.defectNum = defectNum || undefined
    row.num = numberUtil.minus(row.totalNum, defectNum)
  }

  setSaving(isSaving: boolean) {
    this.isSaving = isSaving
  }
  private get jsonParam() {
    const {source, worker, isReturn} = this
    if (!source.length) throw new Error(`请先扫描需要${this.mode}包的菲票!`)
    if (isReturn)
      return source.map(({id, num, defectNum = 0, defectsBefore, seen}) => ({
        ...{packageId: id, ...seen, qualityNum: num},
        ...(defectNum !== defectsBefore && {defectNum}),
      }))
    if (!worker) throw new Error('请选择需要分配给的工人!')
    const packageIds = source.map(({id}) => id)
    return {packageIds, workerId: worker.id, processId: worker.process?.id, ...(this.doubt && {anyway: 1})}
  }
  /** What is still to be done, in place of which steps, and which of them are to stand. */
  private get content(): Content {
    const {jsonParam, done} = this
    const works = worksOf(jsonParam)
    const isDone = (id: number) => done.has(id) && done.get(id)?.work === works.get(id)
    const stepsOf = (isStill: boolean) => [...done].flatMap(([id, {stepId}]) => (isDone(id) === isStill ? stepId : []))
    const [still, instead] = [stepsOf(true), stepsOf(false)]
    return {
      jsonParam: Array.isArray(jsonParam)
        ? jsonParam.filter(({packageId}) => !isDone(packageId))
        : {...jsonParam, packageIds: jsonParam.packageIds.filter(id => !isDone(id))},
      ...(instead.length && {instead}),
      ...(still.length && {done: still}),
    }
  }
  private post(content: Content, hashKey: string) {
    const {cutSheetReturnPackage, cutSheetTakenAwayPackage} = this.produceApi
    this.sent = content
    return (this.isReturn ? cutSheetReturnPackage : cutSheetTakenAwayPackage)({...content, hashKey})
  }
  /** What was sent before the answer was lost has been done: what is another now takes its place. */
  private settled({data}: {data: {steps: Record<number, number>}}) {
    const {jsonParam, instead = []} = this.sent as Content
    const kept = [...this.done].filter(([, {stepId}]) => !instead.includes(stepId))
    const done = [...worksOf(jsonParam)].map(([id, work]) => [id, {work, stepId: data.steps[id] ?? 0}] as const)
    this.done = new Map([...kept, ...done])
  }

  /**
   * A press after a lost answer does nothing twice. The bundles stay in sight until `begin`; `setAside` gets those that
   * are refused.
   */
  async save(setAside?: ScanStore['setAside']) {
    try {
      const {isUnsure} = this
      const send = () => this.saveKey.send({content: () => this.content, post: this.post, change: this.settled})
      const answer = await send()
      if (!isUnsure) return
      // It may say what was done then: somebody may have taken that back since.
      this.settled(answer)
      await send()
    } catch (error) {
      const refused = refusedOf(error)
      const rows = this.source.filter(({id}) => refused[id])
      this.drop(Object.keys(refused).map(Number))
      setAside?.(
        rows.map(({id, originInfo, code, packageNo}) => ({
          ...{code: originInfo, title: `${code} - ${packageNo}`, refusal: refused[id]},
        })),
      )
      throw error
    }
  }
  /** Ready for the next worker. A ticket that was read meanwhile stays. */
  begin() {
    this.drop([...this.done.keys(), ...(this.sent ? worksOf(this.sent.jsonParam).keys() : [])])
    this.worker = undefined
  }
}

function refusalToReturn({produceFlag, handInTime}: Bundle) {
  if (produceFlag === waiting) return refused(handInTime ? '已经交包' : '还没有分给工人')
  return produceFlag === done ? refused('已完成全部工序') : undefined
}
