import {ModalManager} from '@/component/dialogs/overlay/layers'
import {type UpgradeBean, UpgradeView} from './upgradeView'

export {type UpgradeBean, upgradeHere} from './upgradeView'

const forced = '2'

let dismiss = () => {}

/** Offers a new version. A forced one can't be put off: the dialog stays until the app is replaced. */
export const UpgradeModal = {
  show(bean: UpgradeBean, onHidden?: () => void) {
    const isForced = String(bean.noticemethod) === forced
    dismiss = ModalManager.show(<UpgradeView bean={bean} onClose={isForced ? undefined : UpgradeModal.dismiss} />, {
      maskClosable: !isForced,
      backClosable: false,
      onModalDidHidden: onHidden,
    })
  },
  dismiss: () => dismiss(),
}
