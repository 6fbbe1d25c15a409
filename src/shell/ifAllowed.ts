import {Toast} from '@/component/dialogs/toast'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'

/** Entries that everybody sees say so when the role may not use them. */
export const ifAllowed = (show: boolean, open: () => void) => (show ? open : refuse)

function refuse() {
  Toast.show('暂无权限')
  // It may have been granted a moment ago: the next tap opens it.
  useGlobalData(PermissionSvc).refresh()
}
