import type {UserApi} from '@/core/api'
import type {DocSvc} from '@/core/doc/docSvc'
import type {PermissionSvc} from '@/core/permissionSvc'
import {isUnanswered} from '@/core/request/errors'
import {AppLaunchState, type LoginInfo, type UserStore} from '@/core/session/userStore'

type Services = {userStore: UserStore; permissionSvc: PermissionSvc; userApi: UserApi; docSvc: DocSvc}

const {AppLaunchStateLogIn} = AppLaunchState

/**
 * From a login record to the main app, for a fresh login and for a session that is still valid. The rights come before
 * the main app, whose first tab depends on them; pictures can be fetched once the document centre's address is known.
 */
export async function enterSession(services: Services, info: LoginInfo, rights?: Promise<string[]>) {
  services.userStore.setupLoginInfo(info)
  await services.permissionSvc.loadPermissionIds(rights)
  services.userStore.setLaunchState(AppLaunchStateLogIn)
  await findDocuments(services)
}

/** By now the user is at work. Where the network has gone, the pictures follow when it is back. */
async function findDocuments(services: Services) {
  const {userStore, userApi, docSvc} = services
  try {
    await docSvc.find(userApi)
  } catch (error) {
    if (!isUnanswered(error)) throw error
    setTimeout(() => {
      if (userStore.launchState !== AppLaunchStateLogIn) return
      findDocuments(services).catch(error => qxlog(`doc_center_url: ${error.message}`))
    }, 5000)
  }
}
