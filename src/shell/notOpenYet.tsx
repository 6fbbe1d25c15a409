import {useRoute} from '@react-navigation/native'
import {observer} from 'mobx-react-lite'
import {Page} from '@/component/basics/page'
import {EmptyView} from '@/component/lists/empty-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {fastMenu} from '@/shell/home/entries'
import {settingEntries, shortcuts} from '@/shell/mine/entries'
import {entryGroups} from '@/shell/workbench/entries'

const entries = [...entryGroups.flatMap(({items}) => items), ...fastMenu, ...shortcuts, ...settingEntries]

type Params = Record<string, unknown> & {title?: string}

/** Stands in for a screen that is still to come, under the name of the entry that leads to it. */
export const NotOpenYet = observer(() => {
  const {name, params} = useRoute() as {name: string; params?: Params}
  const bizParams = useGlobalData(BizParamsStore)
  const leading = entries.filter(({screen}) => screen === name)
  // Several entries may lead to one screen, each with parameters of its own.
  const pressed = leading.find(({key, param}) =>
    Object.entries({type: key, ...param}).every(([key, value]) => String(params?.[key]) === String(value)),
  )
  const title = params?.title ?? (pressed ?? leading[0])?.title ?? ''
  return (
    <Page>
      <NavigationHeader titleItem={bizParams.titleOf(title)} />
      <EmptyView desc="此功能尚未开放" />
    </Page>
  )
})
