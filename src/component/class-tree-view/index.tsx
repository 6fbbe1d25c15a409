import {openLayer} from '@/component/overlay/layers'
import {ClassTreeView} from './classTreeView'

export {ClassTreeStore} from './classTreeStore'
export {ClassTreeView} from './classTreeView'

/** Asks for a garment category in a sheet from below; undefined when the user gives none. */
export async function chooseCategory({maskClosable = true} = {}) {
  let chosen: {code: string; name: string} | undefined
  await openLayer(
    close => (
      <ClassTreeView
        onClose={() => close()}
        completionHandler={(code, name) => {
          chosen = {code, name}
        }}
      />
    ),
    {maskClosable},
  )
  return chosen
}
