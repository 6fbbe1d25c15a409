import {MatFabricEditScreen} from './fabric-matrix'
import {FabricDetailScreen} from './material-detail'
import {FabricInvScreen} from './material-list'
import {ChooseFabricScreen} from './material-picker'
import {MatMaterialSettingScreen} from './material-settings'
import {FabricEditScreen} from './samples/fabricEditScreen'
import {MatDetailScreen} from './samples/matDetailScreen'
import {MatSelectScreen} from './samples/matSelectScreen'
import {MatEditScreen} from './style-editor'
import {MatManageScreen} from './style-list'

export const materialScreens = {
  ChooseFabricScreen: () => ChooseFabricScreen,
  FabricDetailScreen: () => FabricDetailScreen,
  FabricEditScreen: () => FabricEditScreen,
  FabricInvScreen: () => FabricInvScreen,
  MatDetailScreen: () => MatDetailScreen,
  MatEditScreen: () => MatEditScreen,
  MatFabricEditScreen: () => MatFabricEditScreen,
  MatManageScreen: () => MatManageScreen,
  MatMaterialSettingScreen: () => MatMaterialSettingScreen,
  MatSelectScreen: () => MatSelectScreen,
}
