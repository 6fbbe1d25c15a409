import type {Theme} from '@/component/basics/theme'
import {ReceiptFlag} from './purchaseListStore'

export {ReceiptFlag} from './purchaseListStore'

/** What has not come is red, what has come in full is grey. */
export function stateColor(flag: ReceiptFlag, {colors}: Theme): string | undefined {
  const byFlag = {
    [ReceiptFlag.None]: colors.redColor,
    [ReceiptFlag.Part]: colors.greenColor,
    [ReceiptFlag.All]: colors.tertiaryInfoColor,
  }
  return byFlag[flag]
}
