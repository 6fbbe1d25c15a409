import {Toast} from '@/component/dialogs/toast'

/** Stands where a sheet that is still to come will open. */
export const openComingSheet = () => Toast.show('此功能尚未开放')
