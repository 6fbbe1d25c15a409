import {alertConfirm} from '@/component/dialogs/alert'
import {tabSheet} from '@/component/screens/edit-sheet'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {stockIn} from '../stock-in'
import {receive} from './receiveSheet'
import {sendOut} from './sendSheet'
import type {WorkParams, WorkSaved} from './work'

const one = (sheet: typeof sendOut | typeof receive) => async (params: WorkParams) => {
  const saved = await sheet(params)
  return saved && [saved]
}

const sheets = {
  both: tabSheet<WorkParams, WorkSaved>([
    {title: '外发', sheet: sendOut},
    {title: '接收', sheet: receive},
  ]),
  outsource: one(sendOut),
  receive: one(receive),
}

const {processOutSource, processOutSourcePurin} = permissionMap.workbench.process

/** Only what the user may do: to send out and to take back are granted apart. */
function allowedSheet() {
  const {hasPermission} = useGlobalData(PermissionSvc)
  if (!hasPermission(processOutSourcePurin.add.id)) return 'outsource'
  return hasPermission(processOutSource.add.id) ? 'both' : 'receive'
}

/**
 * Sends one process of a plan out, or takes back what was done, and leads on to what comes next. Answers whether
 * something was saved.
 */
export async function openProcessBill({type = allowedSheet(), ...params}: WorkParams & {type?: keyof typeof sheets}) {
  const saved = await sheets[type](params)
  void leadOnFrom(saved, params)
  return !!saved
}

async function leadOnFrom(all: WorkSaved[] = [], params: WorkParams) {
  for (const saved of all) await leadOn(params, saved)
}

async function leadOn({producePlanId = 0, nextProcessId, nextAbout: about}: WorkParams, {next, received}: WorkSaved) {
  if (next === 'stockIn' && received) await stockIn({producePlanId, productId: received.productId, received, about})
  const send = {title: '接收成功', confirmTitle: '立即外发', about}
  if (next === 'send' && (await alertConfirm('是否需要进行下一道工序外发', undefined, undefined, send)))
    await openProcessBill({producePlanId, processId: nextProcessId, about})
}
