import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {StyleSheet} from 'react-native'
import {Card} from '@/component/basics/card'
import {Press} from '@/component/basics/press'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {TileSection} from '@/component/choosers/tile-section'
import {TileSearch} from '@/component/choosers/tile-section/tileSearch'
import {busy} from '@/component/dialogs/busy'
import {useAt} from '@/component/screens/screen'
import {withLocalStore} from '@/core/inject'
import {processTile} from '../processSheet'
import type {ProcessDetail} from './processDetailStore'
import {ProcessLists} from './processLists'
import {ProcessManageViewStore} from './processManageViewStore'
import {setMatType} from './processMatTypeSheet'
import {tilesHeight} from './templateSection'

const {colors} = DefaultTheme

const ManageView = observer(() => {
  const {store, navigation} = useAt<ProcessManageViewStore>()
  const {hasAddPermission} = store
  const refresh = () => void busy(store.fetchData, {quiet: true})
  const open = (params?: {id: number}) =>
    navigation.push('ProcessDetailScreen', {...params, completionHandler: refresh})
  const add = hasAddPermission ? () => open() : undefined
  async function setMaterial(isFabric: boolean) {
    if (await setMatType(isFabric)) refresh()
  }
  return (
    <ProcessLists store={store} onCopied={hasAddPermission ? refresh : undefined} onAdd={add}>
      <OwnProcesses store={store} onChanged={refresh} onOpen={({id}) => open({id})} onAdd={add} />
      <Card style={styles.bar}>
        <Txt size={12} bold color={colors.secondaryInfoColor} style={{flex: 1}}>
          为了方便领料，请设置工序用料情况
        </Txt>
        <Link title="面料工序" onPress={() => setMaterial(true)} />
        <Link title="辅料工序" onPress={() => setMaterial(false)} />
      </Card>
    </ProcessLists>
  )
})

/** The factory's own processes, and the built-in ones to take over. */
export const ProcessManageView = withLocalStore(ManageView, ProcessManageViewStore)

type OwnProps = {
  store: ProcessManageViewStore
  onChanged: () => void
  onOpen: (process: ProcessDetail) => void
  onAdd?: () => void
}

const OwnProcesses = observer(({store, onChanged, onOpen, onAdd}: OwnProps) => {
  const {isEdit, enabled, disabled, hasDisablePermission} = store
  async function toggle(process: ProcessDetail) {
    if (await busy(() => store.toggleState(process))) onChanged()
  }
  const tileOf = (process: ProcessDetail) => {
    const change = isEdit && hasDisablePermission ? () => toggle(process) : undefined
    return {
      ...processTile(process),
      onPress: () => onOpen(process),
      [process.flag === 1 ? 'onRemove' : 'onRestore']: change,
    }
  }
  const tiles = enabled.map(tileOf)
  const add = {key: 'add', name: '自定义', adds: '自定义', onPress: onAdd}
  return (
    <TileSection
      title="我的"
      right={<TextButton title={isEdit ? '取消' : '管理'} onPress={store.toggleEdit} />}
      head={
        <TileSearch
          text={() => store.searchToken}
          onChangeText={store.setSearchToken}
          onSearch={() => busy(store.search)}
        />
      }
      groups={
        isEdit
          ? [
              {label: '所有工序', tiles},
              {label: '已停用工序', tiles: disabled.map(tileOf)},
            ]
          : [{tiles: onAdd ? [add, ...tiles] : tiles}]
      }
      {...(!isEdit && {minHeight: tilesHeight, maxHeight: tilesHeight})}
    />
  )
})

const Link = ({title, onPress}: {title: string; onPress: () => void}) => (
  <Press onPress={onPress} style={styles.link}>
    <Txt size={12} color={colors.primaryThemeColor}>
      {title}
    </Txt>
    <ChevronRight size={12} color={colors.primaryThemeColor} />
  </Press>
)

const styles = StyleSheet.create({
  bar: {minHeight: 41, flexDirection: 'row', alignItems: 'center', paddingLeft: r(12)},
  link: {height: 41, flexDirection: 'row', alignItems: 'center', paddingHorizontal: 4},
})
