import {AboutScreen} from './about'
import {CompanyInfoScreen} from './company'
import {AuthcodeManagerScreen, BindStaffScreen} from './login-authorisation'
import {AuthcodeDetailsScreen} from './login-authorisation/details'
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
  AuthcodeDetailsScreen: () => AuthcodeDetailsScreen,
  BindStaffScreen: () => BindStaffScreen,
  CompanyInfoScreen: () => CompanyInfoScreen,
  ParamSettingScreen: () => ParamSettingScreen,
  HFNBindScreen: () => HFNBindScreen,
}
