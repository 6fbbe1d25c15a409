import {AddClientScreen, ClientListScreen} from './client'
import {DepartmentDetailScreen, DepartmentManageScreen} from './department'
import {ProviderDetailScreen, ProviderListScreen} from './provider'
import {PermissionSettingScreen, RoleManageDetailScreen, RoleManageScreen} from './role'
import {StaffDetailScreen, StaffListScreen} from './staff'
import {ProviderOrVuzavadScreen} from './trader'
import {InvDetailScreen, InvManageScreen} from './warehouse'
import {WorkerDetailScreen, WorkerListScreen} from './worker'

export const partnerScreens = {
  ClientListScreen: () => ClientListScreen,
  AddClientScreen: () => AddClientScreen,
  ProviderListScreen: () => ProviderListScreen,
  ProviderDetailScreen: () => ProviderDetailScreen,
  ProviderOrVuzavadScreen: () => ProviderOrVuzavadScreen,
  DepartmentManageScreen: () => DepartmentManageScreen,
  DepartmentDetailScreen: () => DepartmentDetailScreen,
  InvManageScreen: () => InvManageScreen,
  InvDetailScreen: () => InvDetailScreen,
  RoleManageScreen: () => RoleManageScreen,
  RoleManageDetailScreen: () => RoleManageDetailScreen,
  PermissionSettingScreen: () => PermissionSettingScreen,
  StaffListScreen: () => StaffListScreen,
  StaffDetailScreen: () => StaffDetailScreen,
  WorkerListScreen: () => WorkerListScreen,
  WorkerDetailScreen: () => WorkerDetailScreen,
}
