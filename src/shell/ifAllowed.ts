import {Toast} from '@/component/dialogs/toast'

/** Entries that everybody sees say so when the role may not use them. */
export const ifAllowed = (show: boolean, open: () => void) => (show ? open : () => void Toast.show('暂无权限'))
