import type {UserApi} from '@/core/api'
import type {DocSvc} from '@/core/doc/docSvc'
import type {PermissionSvc} from '@/core/permissionSvc'
import {AppLaunchState, type LoginInfo, type UserStore} from '@/core/session/userStore'

type Services = {userStore: UserStore; permissionSvc: PermissionSvc; userApi: UserApi; docSvc: DocSvc}

/**
 * From a login record to the main app, for a fresh login and for a session that is still valid. The rights come before
 * the main app, whose first tab depends on them; pictures can be fetched once the document centre's address is known.
 */
export async function enterSession({userStore, permissionSvc, userApi, docSvc}: Services, info: LoginInfo) {
  userStore.setupLoginInfo(info)
  await permissionSvc.loadPermissionIds()
  userStore.setLaunchState(AppLaunchState.AppLaunchStateLogIn)
  const {data} = await userApi.sysEnvironment({codes: 'doc_center_url'})
  const [baseURL] = String(data?.doc_center_url ?? '').split(',')
  docSvc.setParam({baseURL})
}
