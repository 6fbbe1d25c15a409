import type {AppNavigation} from '@/component/screens/navigation'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {type FastKey, fastMenu} from './home'
import {entryGroups, type WorkbenchKey} from './workbench'

type Navigation = Pick<AppNavigation, 'push'>

const entries = [...fastMenu, ...entryGroups.flatMap(({items}) => items)]

/** The way to what stands under this key at home or in the workbench, for who may open it. */
export function wayTo(key: FastKey | WorkbenchKey, navigation: Navigation) {
  const entry = entries.find(entry => entry.key === key)
  if (!entry || !useGlobalData(PermissionSvc).hasPermission(entry.right.id)) return
  const {title, screen, param} = entry
  return {
    title: useGlobalData(BizParamsStore).titleOf(title),
    open: () => navigation.push(screen, {type: key, ...param}),
  }
}

/** Plans can be seen by everybody who works with them. */
export const wayToPlans = (navigation: Navigation) => ({
  title: '查看生产计划',
  open: () => navigation.push('ProductionPlanListScreen'),
})
