import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {Tree} from '@/component/choosers/tree'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {EmptyView} from '@/component/lists/empty-view'
import {useListKeys} from '@/component/lists/list-keys'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {SearchBar} from '@/component/lists/search-bar'
import {useLoading} from '@/component/screens/screen/useLoading'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {type ClassEntry, ClassTreeStore} from './classTreeStore'

const {colors, list} = DefaultTheme

export type Category = {code: string; name: string}

type Props = {
  /** A sheet that closes after a choice; otherwise it fills what it stands in. */
  isModal?: boolean
  completionHandler?: (code: string, name: string) => void
  /** Closes the sheet, which may hand on the answer. Without it the sheet that was opened last goes. */
  onClose?: (chosen?: Category) => unknown
}

const ClassTree = observer(({isModal = true, completionHandler, onClose = ModalManager.hide}: Props) => {
  const store = useLocalStore<ClassTreeStore>()
  const keys = useListKeys({takesFocus: isModal})
  const {failure, isLoading} = useLoading(store.fetchData)
  const isEmpty = !isLoading && !store.source.length

  async function choose({key: code, title: name}: ClassEntry) {
    // First, so that what the handler opens is not closed in place of this sheet.
    if (isModal) await onClose({code, name})
    completionHandler?.(code, name)
  }

  return (
    <View {...keys} style={[keys.style, isModal ? styles.sheet : styles.page]}>
      {isModal && <SheetHeader title="类别管理" onClose={() => onClose()} />}
      <SearchBar
        filterHidden
        placeholder="输入名称搜索"
        value={store.searchToken}
        onChangeText={store.setSearchToken}
        clearContent={() => store.setSearchToken('')}
      />
      {store.searchToken ? (
        <RefreshListView
          role="list"
          aria-label="类别"
          data={store.filterSource}
          keyExtractor={entry => entry.key}
          keyboardShouldPersistTaps="handled"
          renderItem={({item}) => <Found entry={item} token={store.searchToken} onPress={() => choose(item)} />}
        />
      ) : isEmpty ? (
        failure || <EmptyView />
      ) : (
        <Tree
          aria-label="类别"
          data={store.source}
          needSperatorLevelOne={false}
          canChooseBranch={isModal || !!completionHandler}
          onTapItemClick={choose}
        />
      )}
    </View>
  )
})

/** The factory's garment categories, to look at or to choose one of. */
export const ClassTreeView = withLocalStore(ClassTree, ClassTreeStore)

function Found({entry, token, onPress}: {entry: ClassEntry; token: string; onPress: () => void}) {
  const {title, parent} = entry
  const start = title.indexOf(token)
  return (
    <Pressable
      role="button"
      onPress={onPress}
      style={({pressed}) => pressed && {backgroundColor: colors.cardBackgroundColor}}
    >
      <View style={styles.found}>
        <Txt size={15} numberOfLines={1} style={{flexShrink: 1}}>
          {title.slice(0, start)}
          <Txt size={15} color={colors.redColor}>
            {token}
          </Txt>
          {title.slice(start + token.length)}
        </Txt>
        {!!parent && (
          <Txt size={13} numberOfLines={1} color={colors.tertiaryInfoColor}>
            {parent}
          </Txt>
        )}
      </View>
      <DividerLineH style={{marginLeft: r(16)}} />
    </Pressable>
  )
}

const styles = StyleSheet.create({
  page: {flex: 1, backgroundColor: colors.primaryBackgroundColor},
  sheet: {...sheetFrame, height: Screen.height * 0.8},
  found: {height: list.listHeightMd, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: r(16)},
})
