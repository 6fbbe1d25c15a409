import {type BottomTabBarButtonProps, createBottomTabNavigator} from '@react-navigation/bottom-tabs'
import {PlatformPressable} from '@react-navigation/elements'
import ChartColumn from 'lucide-react-native/icons/chart-column'
import ChartPie from 'lucide-react-native/icons/chart-pie'
import House from 'lucide-react-native/icons/house'
import LayoutGrid from 'lucide-react-native/icons/layout-grid'
import User from 'lucide-react-native/icons/user-round'
import {observer} from 'mobx-react-lite'
import {useEffect, useState} from 'react'
import {Platform, useWindowDimensions} from 'react-native'
import {AboveSystemFoot, useSystemFoot} from '@/component/basics/foot'
import {DefaultTheme, usePageWidth, withFixFontSize} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {useSplashEnd} from '@/platform/splash'
import {useTextScale} from '@/platform/text-scale'
import {HomeScreen} from '@/shell/home'
import {MineScreen} from '@/shell/mine'
import {WorkbenchScreen} from '@/shell/workbench'
import {DashBoardScreen} from '@/statistics/dash-board'
import {StatisticsScreen} from '@/statistics/overview'
import {KeptFocus} from './keptFocus'

const {colors, chosen} = DefaultTheme
const {dashboard, statistics} = permissionMap

const Tab = createBottomTabNavigator()

/** `atOnce`: built as soon as the first one stands, the others when they are first chosen. `needs`: any of these rights. */
const tabs = [
  {name: 'HomeScreen', title: '首页', icon: House, screen: () => HomeScreen, atOnce: true},
  {name: 'WorkbenchScreen', title: '工作台', icon: LayoutGrid, screen: () => WorkbenchScreen},
  {
    name: 'DashBoardScreen',
    title: '看板',
    icon: ChartPie,
    screen: () => DashBoardScreen,
    atOnce: true,
    needs: [dashboard.progress, dashboard.Attrition],
  },
  {
    name: 'StatisticsScreen',
    title: '统计',
    icon: ChartColumn,
    screen: () => StatisticsScreen,
    needs: [statistics.statistics, statistics.vuzavadStatistics],
  },
  {name: 'MineScreen', title: '我的', icon: User, screen: () => MineScreen},
]

/** As high as the names need, which stand below their icons, on a tablet beside them. A phone doesn't find that by itself. */
function useBarHeight() {
  const {width} = useWindowDimensions()
  const name = withFixFontSize(10) * 1.4 * useTextScale()
  return Math.max(50, Math.ceil(name) + (width < 768 ? 36 : 12))
}

/** A slow finger chooses a tab too: the library's own button takes it for a long press, which does nothing. */
const TabButton = ({onLongPress: _none, ...props}: BottomTabBarButtonProps) => <PlatformPressable {...props} />

/** The main app's first screen. Its tabs come and go with the rights of the user's role. */
export const AppTab = observer(() => {
  const {hasPermission} = useGlobalData(PermissionSvc)
  const {hideBottomBar} = useGlobalData(UserStore)
  const allowed = tabs.filter(({needs}) => !needs || needs.some(({id}) => hasPermission(id)))
  const [first] = useState(() =>
    allowed.some(({name}) => name === 'DashBoardScreen') ? 'DashBoardScreen' : 'HomeScreen',
  )
  const {width} = useWindowDimensions()
  const pageWidth = usePageWidth()
  const bottom = useSystemFoot()
  const height = useBarHeight()
  useSplashEnd()
  const [stands, setStands] = useState(false)
  useEffect(() => {
    // By then the first one has been drawn.
    const timer = setTimeout(() => setStands(true), 300)
    return () => clearTimeout(timer)
  }, [])
  return (
    <Tab.Navigator
      initialRouteName={first}
      // A browser's back goes to the tab before; a phone's back key stays.
      backBehavior={Platform.OS === 'web' ? 'fullHistory' : 'none'}
      screenLayout={({children}) => (
        <KeptFocus>
          <AboveSystemFoot covered={hideBottomBar ? bottom : 0}>{children}</AboveSystemFoot>
        </KeptFocus>
      )}
      screenOptions={{
        headerShown: false,
        tabBarButton: TabButton,
        tabBarStyle: {
          display: hideBottomBar ? 'none' : 'flex',
          // As wide as the page.
          paddingHorizontal: (width - pageWidth) / 2,
          // Above the system's own buttons.
          height: height + bottom,
          backgroundColor: colors.primaryBackgroundColor,
        },
      }}
    >
      {allowed.map(({name, title, icon: Icon, screen, atOnce}) => (
        <Tab.Screen
          key={name}
          name={name}
          getComponent={screen}
          initialParams={{title}}
          options={{
            lazy: !atOnce || !stands,
            tabBarIcon: ({focused}) => (
              <Icon size={21} strokeWidth={focused ? 2 : 1.6} color={focused ? chosen.text : colors.primaryInfoColor} />
            ),
            tabBarLabel: ({focused}) => (
              <Txt size={10} color={focused ? chosen.text : colors.primaryInfoColor}>
                {title}
              </Txt>
            ),
          }}
        />
      ))}
    </Tab.Navigator>
  )
})
