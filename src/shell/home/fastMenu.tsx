import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {CountBadge} from '@/component/basics/count-badge'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useAppNavigation} from '@/component/screens/navigation'
import {EntryTile} from '@/shell/entryTile'
import {ifAllowed} from '@/shell/ifAllowed'
import type {HomeStore} from './homeStore'

const {colors} = DefaultTheme

type Props = {store: HomeStore; onPlansChanged: () => void}

export const FastMenu = observer(({store, onPlansChanged}: Props) => {
  const navigation = useAppNavigation()
  const {isReviewer} = store.userStore
  return (
    <Card style={{paddingVertical: 12}}>
      <Txt size={15} bold role="heading" style={{paddingHorizontal: r(12)}}>
        快捷功能
      </Txt>
      <View style={styles.row}>
        {store.fastMenuItems
          .filter(({key}) => key !== 'scanPurIn' || !isReviewer)
          .map(({key, title, icon, show, screen, param}) => (
            <EntryTile
              key={key}
              title={title}
              icon={icon}
              color={colors.primaryThemeColor}
              tint="#FFF0E8"
              badge={key === 'shopOrder' && <CountBadge count={store.orderDemandCount} style={styles.badge} />}
              onPress={ifAllowed(show, () =>
                navigation.push(screen, key === 'processOrdering' ? {completionHandler: onPlansChanged} : param),
              )}
              style={{flex: 1}}
            />
          ))}
      </View>
    </Card>
  )
})

const styles = StyleSheet.create({
  row: {flexDirection: 'row', justifyContent: 'space-around', paddingTop: 12, paddingHorizontal: r(4)},
  badge: {position: 'absolute', top: -6, right: -8},
})
