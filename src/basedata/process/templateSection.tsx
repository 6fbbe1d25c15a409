import Scissors from 'lucide-react-native/icons/scissors'
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {tileRowHeight} from '@/component/choosers/tile-grid'
import {TileSection} from '@/component/choosers/tile-section'
import {TileSearch} from '@/component/choosers/tile-section/tileSearch'
import {busy} from '@/component/dialogs/busy'
import type {ProcessDetail} from './processDetailStore'
import type {ProcessListStore, ProcessTemplate} from './processListStore'

const {colors} = DefaultTheme

/** Three rows and a half: one sees that there are more. */
export const tilesHeight = 3.6 * tileRowHeight

type Props = {
  store: ProcessListStore
  /** Gets the factory's new process when a built-in one was tapped; without it they can only be seen. */
  onCopied?: (process: ProcessDetail) => void
  /** Enters a process of another name. */
  onAdd?: () => void
}

/** The built-in processes: a tap makes one the factory's own. */
export const TemplateSection = observer(({store, onCopied, onAdd}: Props) => {
  const {clothProcessList, yarnProcessList} = store
  async function copy({id}: ProcessTemplate) {
    const copied = await busy(() => store.addToProcess(id))
    if (copied) onCopied?.(copied.value)
  }
  const groupOf = (label: string, templates?: ProcessTemplate[]) =>
    templates ? [{label, tiles: templates.map(tileOf)}] : []
  const tileOf = (template: ProcessTemplate) => ({
    key: template.id,
    name: template.name,
    onPress: onCopied && (() => copy(template)),
  })
  const isEmpty = clothProcessList?.length === 0 && yarnProcessList?.length === 0
  return (
    <>
      <TileSection
        title="选择常用的工序"
        head={
          <TileSearch
            placeholder="请输入工序名称搜索"
            text={() => store.searchText}
            onChangeText={store.setSearchText}
            onSearch={() => busy(store.search, {quiet: true})}
          />
        }
        groups={isEmpty ? [] : [...groupOf('布料类', clothProcessList), ...groupOf('毛纱类', yarnProcessList)]}
        hint="暂无数据"
        maxHeight={tilesHeight}
      />
      {isEmpty && <NoTemplates onAdd={onAdd} />}
    </>
  )
})

const NoTemplates = ({onAdd}: Pick<Props, 'onAdd'>) => (
  <View style={{alignItems: 'center', gap: 4, paddingVertical: 24}}>
    <Scissors size={56} strokeWidth={1} color={colors.arrowBackgroundColor} style={{marginBottom: 4}} />
    <Txt color={colors.secondaryInfoColor}>暂未找到相关工序</Txt>
    <Txt color={colors.secondaryInfoColor}>点击「新增」按钮自定义您的工序</Txt>
    {onAdd && (
      <PrimaryButton title="自定义工序" onPress={onAdd} containerStyle={{marginTop: 12, paddingHorizontal: 24}} />
    )}
  </View>
)
