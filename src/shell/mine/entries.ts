import BookOpen from 'lucide-react-native/icons/book-open'
import Building2 from 'lucide-react-native/icons/building-2'
import HardHat from 'lucide-react-native/icons/hard-hat'
import IdCard from 'lucide-react-native/icons/id-card'
import KeyRound from 'lucide-react-native/icons/key-round'
import Link2 from 'lucide-react-native/icons/link-2'
import Printer from 'lucide-react-native/icons/printer'
import Settings from 'lucide-react-native/icons/settings'
import ToggleRight from 'lucide-react-native/icons/toggle-right'
import Users from 'lucide-react-native/icons/users'
import Warehouse from 'lucide-react-native/icons/warehouse'
import {DefaultTheme} from '@/component/basics/theme'
import {permissionMap} from '@/core/permissionMap'
import type {Entry} from '@/entries/entry'

const {mine} = permissionMap

/** Everybody sees them; who lacks the right is told so. */
export const shortcuts: (Entry & {right: {id: string}; color: string; tint: string})[] = [
  {
    key: 'inv',
    title: '仓库设置',
    icon: Warehouse,
    right: mine.storehouse,
    screen: 'InvManageScreen',
    color: DefaultTheme.colors.primaryThemeColor,
    tint: '#FFF0E8',
  },
  {
    key: 'dep',
    title: '部门设置',
    icon: Building2,
    right: mine.department,
    screen: 'DepartmentManageScreen',
    color: DefaultTheme.colors.blueColor,
    tint: '#EDF1FE',
  },
  {
    key: 'role',
    title: '岗位设置',
    icon: IdCard,
    right: mine.roleManger,
    screen: 'RoleManageScreen',
    color: '#E08A00',
    tint: '#FDF3E1',
  },
  {
    key: 'staff',
    title: '员工设置',
    icon: Users,
    right: mine.staffManger,
    screen: 'StaffListScreen',
    color: '#1F9D63',
    tint: '#E8F6EF',
  },
]

export type SettingEntry = Entry & {
  /** Whoever it is not for doesn't see it. */
  onlyFor?: 'generalManager' | {id: string}
  /** Asked when it is tapped. */
  right?: {id: string}
}

/** Out of use while the factory tries the app with example data. */
export const notWhileExploring = ['bindHFN', 'auth']

export const settingEntries: SettingEntry[] = [
  {key: 'bindHFN', title: '绑定禾帆', icon: Link2, screen: 'HFNBindScreen', onlyFor: 'generalManager'},
  {
    key: 'auth',
    title: '授权管理',
    icon: KeyRound,
    screen: 'AuthcodeManagerScreen',
    param: {isFirstBind: false},
    onlyFor: 'generalManager',
  },
  {key: 'worker', title: '工人设置', icon: HardHat, screen: 'WorkerListScreen', param: {}, onlyFor: mine.worker},
  {key: 'printsetting', title: '打印设置', icon: Printer, screen: 'PrinterListScreen'},
  {key: 'setting', title: '功能设置', icon: ToggleRight, screen: 'ParamSettingScreen', right: mine.paramSetting},
  {key: 'more', title: '设置', icon: Settings, screen: 'SettingScreen'},
]

export const helpEntry = (url: string): SettingEntry => ({
  key: 'help',
  title: '使用帮助',
  icon: BookOpen,
  screen: 'WebViewScreen',
  param: {url, title: '帮助'},
})
