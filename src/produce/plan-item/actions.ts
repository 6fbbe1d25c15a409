import {alert, alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {Toast} from '@/component/dialogs/toast'
import type {AppNavigation} from '@/component/screens/navigation'
import type {ScreenNavigation} from '@/component/screens/screen'
import {DateUtils} from '@/core/date'
import {BillType} from '@/core/enums'
import {numberUtil} from '@/core/numberUtil'
import {washLabelQuestion} from '../plan-operations/washLabels'
import {lateOpers, type PlanOper} from './opers'
import type {ProductionPlanItemStore} from './planItemStore'
import {nameOfPlan, type PlanRow, ProducePlanFlag} from './planRow'
import {planSheets} from './sheets'

export type PlanCardProps = {
  item: PlanRow
  /** Puts the section's title above the card. */
  showHeader?: boolean
  /** Told which plan the user is about to work on. */
  onItemClick?: (id: number) => void
  onInvalidateBill?: (plan: PlanRow) => void
  onFinishBill?: (plan: PlanRow) => void
  /** The card has changed the plan by itself: the caller's plans are to be read again. */
  completionHandler?: () => void
}

export type PlanContext = PlanCardProps & {store: ProductionPlanItemStore; navigation: AppNavigation}

export function runOper(key: PlanOper, context: PlanContext) {
  context.onItemClick?.(context.item.id)
  return opers[key](context)
}

const opers: Record<PlanOper, (context: PlanContext) => unknown> = {
  purin: ({item}) =>
    planSheets.ProducePurinView({producePlanId: item.id, productId: item.productId, about: nameOfPlan(item)}),
  backMaterial: context => takeMaterial(context, true),
  takeMaterial: context => takeMaterial(context, false),
  edit: ({item}) => planSheets.ProductionPlanModifyView({id: item.id, about: nameOfPlan(item)}),
  transmit: ({item}) => planSheets.ProductionPlanTransmitView({item}),
  async finish({item, store, onFinishBill}) {
    const read = await busy(() => Promise.all([store.current(item), store.leftOutside(item.id)]))
    if (!read) return
    const [plan, left] = read.value
    if (await sureOf(finishing(plan, left), plan)) onFinishBill?.(plan)
  },
  async printFenFaCard({item, store, navigation}) {
    if (await hasPrinter(store.hasPrintConfig, navigation))
      navigation.push('PrintFenFaCardScreen', {
        ...{productId: item.productId, producePlanId: item.id, about: nameOfPlan(item)},
      })
  },
  async printProductionPlan({item, store, navigation}) {
    const preview = await busy(() => store.printPreview(item.id))
    if (preview?.value)
      navigation.push('PreviewFDFScreen', {title: `生产单${item.planNo}`, shareUrl: preview.value, print: true})
    else if (preview) alert('获取链接失败!')
  },
  accessoriesPurchase: context => purchase(context, true),
  fabricPurchase: context => purchase(context, false),
  // The editor tells everybody itself.
  appendNum: ({item, navigation}) => navigation.push('ProductionPlanEditScreen', {id: item.id}),
  async barCode({item, store, navigation, completionHandler}) {
    if (!(await hasPrinter(store.hasPrintConfig, navigation))) return
    const question = await busy(() => washLabelQuestion(item.productId))
    if (!question || !(await sureOf(question.value, item))) return
    if (await busy(() => store.printBarCodeAction(item.id))) completionHandler?.()
  },
}

/** What is still under way, and what can be done with it afterwards. */
function finishing({processProgress = [], deliveryDiffNum}: PlanRow, materials: string[]) {
  const unfinished = processProgress.flatMap(({processName, outNum = 0, actualNum = 0}) => {
    const num = numberUtil.minus(outNum, actualNum)
    return num > 0 ? [`${processName}${num}件`] : []
  })
  return [
    unfinished.length > 0 && `还没有做完：${unfinished.join('、')}`,
    Number(deliveryDiffNum) > 0 && `还没有入库：${deliveryDiffNum}件`,
    materials.length > 0 && `还没有退料：${materials.join('；')}`,
    '完成后只能接收、入库和退料。',
    '确认完成吗?',
  ]
    .filter(Boolean)
    .join('\n')
}

const sureOf = (question: string, plan: PlanRow) =>
  alertConfirm(question, undefined, undefined, {about: nameOfPlan(plan)})

const takeMaterial = (context: PlanContext, isBack: boolean) =>
  planSheets.TakeMaterialView({
    isBack,
    about: nameOfPlan(context.item),
    producePlanId: String(context.item.id),
    accessoriesTakenStrategy: context.item.accessoriesTakenStrategy ?? 0,
    onPurchase: (isAccessories, rule) => purchase(context, isAccessories, {rule, closeSheet: ModalManager.hide}),
  })

/** Begins with what the plan still lacks. */
async function purchase(
  {item, store, navigation}: PlanContext,
  isAccessories: boolean,
  {rule, closeSheet}: {rule?: number; closeSheet?: () => Promise<void>} = {},
) {
  const needs = await busy(() => store.fetchPuchaseData(item.id, isAccessories, rule))
  if (!needs) return
  // One that lacks nothing can still get more than it needs.
  if (!needs.value.skus.length) return alert(`这个计划没有${isAccessories ? '辅料' : store.mainMaterialName}`)
  await closeSheet?.()
  const plan = {...needs.value, about: nameOfPlan(item)}
  if (!isAccessories) return navigation.push('BatchPurchaseDetailScreen', {producePlanId: item.id, ...plan})
  navigation.push('FabricPurchaseScreen', {
    billType: BillType.AccessoriesPurchaseOrder,
    producePlanInfo: {id: item.id, rule, ...plan},
  })
}

/** Whether there is a PC's printer; else the user is asked whether to set one up. */
export async function hasPrinter(hasPrintConfig: boolean, navigation: ScreenNavigation) {
  if (hasPrintConfig) return true
  if (await alertConfirm('未配置打印机，是否去配置打印机?')) navigation.push('PrinterSettingScreen', {})
  return false
}

export async function makeEffective({item, store, onItemClick, completionHandler}: PlanContext) {
  if (!(await sureOf('确认【生效】该生产计划？', item))) return
  onItemClick?.(item.id)
  const done = await busy(() =>
    store.toggleEffectiveProducePlan(item).catch(error => {
      // It may be effective all the same: the answer was lost, or somebody else was first.
      completionHandler?.()
      throw error
    }),
  )
  if (!done) return
  store.markEffective(item)
  await Toast.success('操作成功!', 1)
  completionHandler?.()
}

export async function invalidate({item, onInvalidateBill}: PlanCardProps) {
  if (await sureOf('确认作废吗?', item)) onInvalidateBill?.(item)
}

/** Whether this can be done with a plan in its state. */
export function isOpen({flag}: PlanRow, key: PlanOper) {
  if (flag === ProducePlanFlag.finished) return lateOpers.includes(key)
  return flag !== ProducePlanFlag.notEffective && flag !== ProducePlanFlag.invalidated
}

/** Garments are still to come, and the day is over on which they should have been there. */
export const isLate = ({flag, plannedDeliveryDate, deliveryDiffNum}: PlanRow) =>
  (flag === ProducePlanFlag.notEffective || flag === ProducePlanFlag.inProduction) &&
  Number(deliveryDiffNum) > 0 &&
  !!plannedDeliveryDate &&
  DateUtils.stringFromDate(plannedDeliveryDate) < DateUtils.currentDate()
