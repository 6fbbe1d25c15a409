import {LoginApi} from '@/core/api'
import {CacheSvc} from '@/core/cacheSvc'
import {DocSvc} from '@/core/doc/docSvc'
import {container, useGlobalData} from '@/core/inject'
import {readAnew} from '@/core/session/readAnew'
import {UserStore} from '@/core/session/userStore'

/** Another role, name or logo that the user or his factory has been given meanwhile, and where he finds pictures now. */
export const readSession = () =>
  readAnew('session', async () => {
    const userStore = useGlobalData(UserStore)
    const {sessionId} = userStore.user
    const {data} = await container.resolve(LoginApi).checkSession({sessionId})
    // Somebody else may have signed in since.
    if (data?.validFlag !== 1 || userStore.user.sessionId !== sessionId) return
    userStore.setupLoginInfo(data.sessionBean)
    await Promise.all([useGlobalData(DocSvc).find(), useGlobalData(CacheSvc).headDocId(true)])
  })
