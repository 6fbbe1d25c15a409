import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {useRef} from 'react'
import type {ViewInstance} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {openMenu} from '@/component/dialogs/popover-menu'
import {type PlanContext, runOper} from './actions'
import type {ProductionPlanItemStore} from './planItemStore'

type Props = {items: ProductionPlanItemStore['operMenus']; context: PlanContext}

export function OperMenu({items, context}: Props) {
  const anchor = useRef<ViewInstance>(null)
  async function open() {
    const chosen = items[(await openMenu(anchor, items)) ?? -1]
    if (chosen) await runOper(chosen.key, context)
  }
  return (
    <Press ref={anchor} label="更多" reach={12} onPress={open}>
      <Ellipsis size={20} strokeWidth={1.75} color={DefaultTheme.colors.secondaryInfoColor} />
    </Press>
  )
}
