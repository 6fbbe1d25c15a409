import {Group} from '@/component/basics/group'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {editScreen} from '@/component/screens/edit-screen'
import {masterScreen} from '@/component/screens/master-list'
import {RoleManageDetailStore, RoleManageStore} from './roleStores'

export {PermissionSettingScreen} from './permissionSettingScreen'

export const RoleManageScreen = masterScreen(RoleManageStore, {
  title: '岗位设置',
  noun: '岗位',
  placeholder: '请输入',
  screen: 'RoleManageDetailScreen',
  row: ({name}) => ({title: name}),
})

export const RoleManageDetailScreen = editScreen(RoleManageDetailStore, {
  title: '岗位详情',
  saved: '保存成功!',
  closes: ({store}) => !store.isNew,
  // Whoever may see a role may also look at its rights; they are changed only by who may change roles.
  below({store: {id}, navigation}) {
    const open = (screen: 'PermissionSettingScreen' | 'SensitiveSettingScreen') => () =>
      navigation.push(screen, {id: String(id)})
    // A new one has none: who gets it would see an empty app.
    if (id === undefined)
      return (
        <Txt
          size={13}
          color={DefaultTheme.colors.secondaryInfoColor}
          style={{paddingHorizontal: r(16), paddingTop: 12}}
        >
          新岗位没有任何权限。保存后，请在列表里点开它，设置菜单权限。
        </Txt>
      )
    return (
      <Group>
        <FormEditCell title="菜单权限" value="去设置" onItemClick={open('PermissionSettingScreen')} />
        <FormEditCell title="敏感字段" value="去设置" onItemClick={open('SensitiveSettingScreen')} />
      </Group>
    )
  },
})
