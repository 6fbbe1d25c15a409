import {FabricInvScreen} from './material-list'
import {MatManageScreen} from './style-list'

export const materialScreens = {
  FabricInvScreen: () => FabricInvScreen,
  MatManageScreen: () => MatManageScreen,
}
