import {AboutScreen} from './about'
import {PasswordModify} from './password'
import {SensitiveSettingScreen} from './sensitive'
import {SettingScreen} from './setting'

export const mineScreens = {
  SensitiveSettingScreen: () => SensitiveSettingScreen,
  SettingScreen: () => SettingScreen,
  PasswordModify: () => PasswordModify,
  AboutScreen: () => AboutScreen,
}
