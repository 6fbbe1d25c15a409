import {openLayer} from '@/component/dialogs/overlay/layers'
import {type Category, ClassTreeView} from './classTreeView'

export {ClassTreeStore} from './classTreeStore'
export {ClassTreeView} from './classTreeView'

/** Asks for a garment category in a sheet from below; undefined when the user gives none. */
export const chooseCategory = ({maskClosable = true} = {}) =>
  openLayer<Category>(close => <ClassTreeView onClose={close} />, {maskClosable})
