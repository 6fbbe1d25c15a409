import {Tabs} from '@/component/basics/tabs'
import {r} from '@/component/basics/theme'
import {useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'

export type ChoiceTab<Key> = {
  key: Key
  title: string
  /** Who may see it. */
  right?: {id: string}
}

/** Those that the role may see. */
export const allowed = <Tab extends {right?: {id: string}}>(tabs: readonly (Tab | false | undefined)[]): Tab[] =>
  tabs.filter(tab => !!tab).filter(({right}) => !right || useGlobalData(PermissionSvc).hasPermission(right.id))

/** A list is not empty to whoever may see none of its kinds. */
export function refuseUnseen(tabs: Parameters<typeof allowed>[0]) {
  if (!allowed(tabs).length) throw new Error('您没有此操作的权限，请联系管理员')
}

/** For what a list says of the rows that it shows. */
export const chosenTitle = <Key,>(tabs: readonly ChoiceTab<Key>[], chosen: Key) =>
  tabs.find(({key}) => key === chosen)?.title ?? ''

type Props<Key> = {
  tabs: readonly ChoiceTab<Key>[]
  chosen: Key
  /** Not called for the one that is chosen already. */
  onChoose: (key: Key) => void
  /** Stands in the header, in place of a title. */
  isTitle?: boolean
}

/** Kinds of rows, of which a list shows one at a time. A single one needs no line below it. */
export function ChoiceTabs<Key extends string | number>({tabs, chosen, onChoose, isTitle}: Props<Key>) {
  const shown = allowed(tabs)
  return (
    <Tabs
      items={shown.map(({key, title}) => ({key: String(key), item: {title}}))}
      activeItemIndex={shown.findIndex(({key}) => key === chosen)}
      onTabItemClick={place => {
        const key = shown[place]?.key
        if (key !== undefined && key !== chosen) onChoose(key)
      }}
      containerStyle={isTitle && {maxWidth: '100%'}}
      tabContainerStyle={isTitle ? {borderBottomWidth: 0} : {alignItems: 'flex-start'}}
      tabItemStyle={isTitle && {paddingHorizontal: r(14)}}
      underlineStyle={{width: 30, opacity: shown.length > 1 ? 1 : 0}}
    />
  )
}

/** Kinds of rows in place of a list's title: `title: at => titleTabs(at, {tabs, chosen, onChoose})`. It then loads anew. */
export const titleTabs = <Key extends string | number>(
  {reload}: {reload: () => void},
  {onChoose, ...tabs}: Omit<Props<Key>, 'isTitle'>,
) => (
  <ChoiceTabs
    {...tabs}
    isTitle
    onChoose={key => {
      onChoose(key)
      reload()
    }}
  />
)
