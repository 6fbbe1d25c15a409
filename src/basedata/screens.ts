import {ClassManageScreen} from './category'
import {CommonFormEditScreen, CommonFormScreen} from './code-table'
import {ColorCardDetailScreen, ColorCardEditScreen, ColorCardManageScreen} from './color-card'
import {ColorGroupDetailScreen} from './color-group'
import {ChooseColorScreen, ColorManageScreen, SizeManageScreen} from './color-size'
import {ChooseProcessScreen, ProcessDetailScreen, ProcessManageScreen} from './process'
import {ProcessFlowManageScreen, ProcessFlowScreen} from './process-flow'
import {ChooseSizeScreen, SizeGroupDetailScreen} from './size-group'

export const basedataScreens = {
  ColorGroupDetailScreen: () => ColorGroupDetailScreen,
  ColorCardManageScreen: () => ColorCardManageScreen,
  ColorCardDetailScreen: () => ColorCardDetailScreen,
  ColorCardEditScreen: () => ColorCardEditScreen,
  CommonFormScreen: () => CommonFormScreen,
  CommonFormEditScreen: () => CommonFormEditScreen,
  ClassManageScreen: () => ClassManageScreen,
  ChooseSizeScreen: () => ChooseSizeScreen,
  ChooseColorScreen: () => ChooseColorScreen,
  ColorManageScreen: () => ColorManageScreen,
  SizeManageScreen: () => SizeManageScreen,
  SizeGroupDetailScreen: () => SizeGroupDetailScreen,
  ProcessManageScreen: () => ProcessManageScreen,
  ChooseProcessScreen: () => ChooseProcessScreen,
  ProcessDetailScreen: () => ProcessDetailScreen,
  ProcessFlowManageScreen: () => ProcessFlowManageScreen,
  ProcessFlowScreen: () => ProcessFlowScreen,
}
