import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/card'
import {CountBadge} from '@/component/count-badge'
import {Press} from '@/component/press'
import {DefaultTheme, r} from '@/component/theme'
import {Txt} from '@/component/txt'
import {ifAllowed} from '@/shell/ifAllowed'
import {useAppNavigation} from '@/shell/navigation'
import type {HomeStore} from './homeStore'

const {colors} = DefaultTheme

type Props = {store: HomeStore; onPlansChanged: () => void}

export const FastMenu = observer(({store, onPlansChanged}: Props) => {
  const navigation = useAppNavigation()
  const isReviewer = store.userStore.user.isAuthAccount === 1
  const params: Record<string, object> = {processOrdering: {completionHandler: onPlansChanged}}
  return (
    <Card style={{paddingVertical: 12}}>
      <Txt size={15} bold role="heading" style={{paddingHorizontal: r(12)}}>
        快捷功能
      </Txt>
      <View style={styles.row}>
        {store.fastMenuItems
          .filter(({key}) => key !== 'scanPurIn' || !isReviewer)
          .map(({key, title, icon: Icon, show, screen, ...item}) => (
            <Press
              key={key}
              label={title}
              onPress={ifAllowed(show, () => navigation.push(screen, 'param' in item ? item.param : params[key]))}
              style={styles.entry}
            >
              <View style={styles.icon}>
                <Icon size={r(22)} strokeWidth={1.75} color={colors.primaryThemeColor} />
                {key === 'shopOrder' && <CountBadge count={store.orderDemandCount} style={styles.badge} />}
              </View>
              <Txt size={12} style={{marginTop: 6}}>
                {title}
              </Txt>
            </Press>
          ))}
      </View>
    </Card>
  )
})

const styles = StyleSheet.create({
  row: {flexDirection: 'row', justifyContent: 'space-around', paddingTop: 12, paddingHorizontal: r(4)},
  entry: {flex: 1, alignItems: 'center'},
  icon: {
    width: r(44),
    height: r(44),
    borderRadius: r(14),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '#FFF0E8',
  },
  badge: {position: 'absolute', top: -6, right: -8},
})
