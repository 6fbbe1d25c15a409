import {useGlobalData} from '@/core/inject'
import {request} from '@/core/request/client'
import {UserStore} from './userStore'

/** An address on the server that the user is signed in to, or is about to; unless the build was told another for it. */
export const atServer = (path: string, setting?: string) =>
  setting || request.serverInUse(useGlobalData(UserStore).serverConfig) + path
