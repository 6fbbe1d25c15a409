import type {Way} from '@/component/dialogs/alert'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import type {Asked} from '@/core/request/errors'
import {appNavigation} from './appNavigation'

const {invAdjust} = permissionMap.workbench.inv

/** Whatever changes the stock may be asked about a count: so each question leads there by itself. */
export function wayToCount({first: {id, billNo, type}}: Asked): Way | undefined {
  if (type !== 'count' || !useGlobalData(PermissionSvc).hasPermission(invAdjust.id)) return
  return {title: `查看 ${billNo}`, open: () => appNavigation.push('InvAdjustDetailScreen', {id})}
}
