import Banknote from 'lucide-react-native/icons/banknote'
import CreditCard from 'lucide-react-native/icons/credit-card'
import MessageCircle from 'lucide-react-native/icons/message-circle'
import Smartphone from 'lucide-react-native/icons/smartphone'
import {DefaultTheme} from '@/component/basics/theme'
import {AccountType} from './accountStores'

const {colors} = DefaultTheme

const kinds = {
  [AccountType.Cash]: {Icon: Banknote, color: colors.priceColor},
  [AccountType.Wechat]: {Icon: MessageCircle, color: colors.greenColor},
  [AccountType.Alipay]: {Icon: Smartphone, color: colors.primaryThemeColor},
  [AccountType.BankCard]: {Icon: CreditCard, color: colors.secondaryInfoColor},
}

/** What kind of account it is, at a glance; whatever else there may be looks like a bank's. */
export function AccountIcon({typeId, size = 16}: {typeId?: number | string | null; size?: number}) {
  const {Icon, color} = kinds[Number(typeId ?? AccountType.BankCard) as AccountType] ?? kinds[AccountType.BankCard]
  return <Icon size={size} color={color} />
}
