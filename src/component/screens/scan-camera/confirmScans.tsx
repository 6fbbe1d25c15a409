import {observer} from 'mobx-react-lite'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import type {ScanStore} from './scanStore'

type Props = {scan: ScanStore; isSaving?: boolean; onPress: () => void}

/** Saves what was scanned, once the server has said of each code what it is. */
export const ConfirmScans = observer(({scan: {openCount}, isSaving, onPress}: Props) => (
  <Footer>
    <PrimaryButton
      title={openCount ? `确认（还有${openCount}张在查询）` : '确认'}
      disabled={isSaving || openCount > 0}
      onPress={onPress}
      containerStyle={{flex: 1}}
    />
  </Footer>
))
