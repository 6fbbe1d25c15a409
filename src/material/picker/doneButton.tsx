import {PrimaryButton} from '@/component/basics/primary-button'
import {alertConfirm} from '@/component/dialogs/alert'

type Props = {
  noun: string
  /** Whether the caller has any by now. */
  hasChosen: () => boolean
  close: () => void
}

/** Ends a picker. Whoever thinks that he has chosen something hears that he has not. */
export function DoneButton({noun, hasChosen, close}: Props) {
  async function end() {
    const options = {cancleTitle: '继续选择', confirmTitle: '返回'}
    if (hasChosen() || (await alertConfirm(`还没有选择${noun}：要用哪个，就点一下它`, undefined, undefined, options)))
      close()
  }
  return <PrimaryButton title="完成" onPress={end} containerStyle={{flex: 1}} />
}
