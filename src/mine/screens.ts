import {AboutScreen} from './about'
import {AuthcodeManagerScreen, BindStaffScreen} from './login-authorisation'
import {ParamSettingScreen} from './parameters'
import {PasswordModify} from './password'
import {SensitiveSettingScreen} from './sensitive'
import {SettingScreen} from './setting'
import {HFNBindScreen} from './shop-link'

export const mineScreens = {
  SensitiveSettingScreen: () => SensitiveSettingScreen,
  SettingScreen: () => SettingScreen,
  PasswordModify: () => PasswordModify,
  AboutScreen: () => AboutScreen,
  AuthcodeManagerScreen: () => AuthcodeManagerScreen,
  BindStaffScreen: () => BindStaffScreen,
  ParamSettingScreen: () => ParamSettingScreen,
  HFNBindScreen: () => HFNBindScreen,
}
