import ChevronRight from 'lucide-react-native/icons/chevron-right'
import ClockAlert from 'lucide-react-native/icons/clock-alert'
import {observer} from 'mobx-react-lite'
import {Pressable} from 'react-native'
import {Card} from '@/component/basics/card'
import {CountBadge} from '@/component/basics/count-badge'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useAppNavigation} from '@/component/screens/navigation'
import {DuePhrase} from '@/shell/overdue/duePhrase'
import type {HomeStore} from './homeStore'

const {colors} = DefaultTheme

/** The most urgent bill, and how many there are. */
export const OverdueBar = observer(({store: {overDueItem, overDueCount}}: {store: HomeStore}) => {
  const navigation = useAppNavigation()
  if (!overDueItem) return null
  const {bizTypeName, billNo, surplusDays} = overDueItem
  return (
    <Card>
      <Pressable
        role="button"
        aria-label="超期提醒"
        onPress={() => navigation.push('OverDueListScreen')}
        style={({pressed}) => [row, pressed && {backgroundColor: colors.cardBackgroundColor}]}
      >
        <ClockAlert size={18} strokeWidth={1.75} color={colors.redColor} />
        <Txt size={13} figures numberOfLines={2} style={{flex: 1}}>
          {/* What may be cut off stands last. */}
          <DuePhrase size={13} bold days={surplusDays} />【{bizTypeName}: #{billNo}】
        </Txt>
        <CountBadge count={overDueCount} />
        <ChevronRight size={16} color={colors.arrowBackgroundColor} />
      </Pressable>
    </Card>
  )
})

const row = {minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 6, paddingHorizontal: r(12)} as const
