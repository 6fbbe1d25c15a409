import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {Pressable, ScrollView, StyleSheet, View} from 'react-native'
import {CheckBox} from '@/component/basics/check-box'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Tabs} from '@/component/basics/tabs'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, hairline, usePageWidth} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy, ifSure} from '@/component/dialogs/busy'
import {useLeaveGuard} from '@/component/screens/leave-guard'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {useAt} from '@/component/screens/screen'
import {needing} from '@/component/screens/screen/needing'
import {useLoading} from '@/component/screens/screen/useLoading'
import {localizeKey} from '@/core/i18n'
import {withLocalStore} from '@/core/inject'
import {type PermissionItem, PermissionSettingStore} from './permissionSettingStore'

const {colors} = DefaultTheme

/** What a role may do in the app: one tab for each of its areas, finer from column to column. */
const PermissionSetting = observer(() => {
  const {store} = useAt<PermissionSettingStore>(({store, params}) => store.setId(params.id))
  const {permissions, levels, canSave, canReset} = store
  const pageWidth = usePageWidth()
  const {failure} = useLoading(store.loadPermissions)
  useLeaveGuard({hasChanged: store.hasChanged})

  const columns = levels.slice(1).filter((items, place) => place < 3 || items.length)
  return (
    <Page>
      <NavigationHeader
        titleItem="权限设置"
        rightItem={
          canReset && (
            <TextButton
              title="重置"
              color={colors.redColor}
              onPress={() => ifSure('总经理将重新获得全部功能，确认重置吗?', store.initPositionPermissions)}
            />
          )
        }
      />
      {failure}
      {permissions.length > 0 && (
        <>
          <Tabs
            items={permissions.map(({code, value}) => ({key: code, item: {title: value}}))}
            activeItemIndex={permissions.findIndex(({current}) => current)}
            tabItemStyle={{width: pageWidth / permissions.length, paddingHorizontal: 2}}
            onTabItemClick={place => store.selectedOneItem(permissions[place], 0)}
          />
          <View style={styles.columns}>
            {columns.map((items, place) => (
              <ScrollView
                // What lies below another entry is shown from its beginning.
                key={items[0]?.code ?? place}
                style={[styles.column, place > 0 && styles.further]}
                contentContainerStyle={{paddingVertical: 4}}
              >
                {items.map(item => (
                  <Entry key={item.code} item={item} level={place + 1} store={store} />
                ))}
              </ScrollView>
            ))}
          </View>
        </>
      )}
      {canSave && (
        <Footer>
          <PrimaryButton
            title="保存"
            onPress={() => busy(store.savePositionPermissions, {success: localizeKey('saveSuccess')})}
            containerStyle={{flex: 1}}
          />
        </Footer>
      )}
    </Page>
  )
})

export const PermissionSettingScreen = needing(['id'], withLocalStore(PermissionSetting, PermissionSettingStore))

type EntryProps = {item: PermissionItem; level: number; store: PermissionSettingStore}

const Entry = observer(({item, level, store}: EntryProps) => {
  const {value, checked, current, childItems} = item
  const color = current ? colors.primaryThemeColor : colors.secondaryInfoColor
  function tick() {
    store.selectedOneItem(item, level)
    store.handleChildren(item, level)
  }
  return (
    <View style={styles.entry}>
      <CheckBox label={value} isChecked={checked} isDisabled={!store.canTick(item)} onPress={tick} />
      <Pressable role="button" onPress={() => store.selectedOneItem(item, level)} style={styles.name}>
        <Txt size={13} color={color} style={{flex: 1}}>
          {value}
        </Txt>
        {!!childItems?.length && <ChevronRight size={14} color={color} />}
      </Pressable>
    </View>
  )
})

const styles = StyleSheet.create({
  columns: {flex: 1, flexDirection: 'row', backgroundColor: colors.primaryBackgroundColor},
  column: {flex: 1, flexBasis: 0},
  further: {borderLeftWidth: hairline, borderColor: colors.grayColor},
  entry: {flexDirection: 'row', alignItems: 'center', minHeight: 44, paddingLeft: 6},
  name: {flex: 1, flexDirection: 'row', alignItems: 'center', minHeight: 44, paddingRight: 4},
})
