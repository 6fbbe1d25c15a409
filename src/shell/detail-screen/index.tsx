import {Page} from '@/component/basics/page'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {EmptyView} from '@/component/lists/empty-view'
import {SwipeRow} from '@/component/lists/swipe-row'
import {useAppNavigation} from '@/component/screens/navigation'
import {NavigationHeader} from '@/component/screens/navigation-header'

/** For developers: the empty picture and a row with two actions. */
export function DetailScreen() {
  const navigation = useAppNavigation()
  return (
    <Page>
      <NavigationHeader titleItem="详情页面" />
      <EmptyView />
      <SwipeRow
        rightItems={[
          {text: '详情', backgroundColor: DefaultTheme.colors.swipeYellowColor, onPress: () => qxlog('详情')},
          {text: '打印', onPress: () => navigation.push('MineScreen', {push: true})},
        ]}
      >
        <Txt style={{padding: 16, backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}>左滑查看操作</Txt>
      </SwipeRow>
    </Page>
  )
}
