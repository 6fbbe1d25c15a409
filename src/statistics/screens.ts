import {DashBoardScreen} from './dash-board'

export const statisticsScreens = {
  DashBoardScreen: () => DashBoardScreen,
}
