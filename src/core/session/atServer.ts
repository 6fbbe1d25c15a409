import {useGlobalData} from '@/core/inject'
import {UserStore} from './userStore'

/** An address on the server that the user is signed in to, or is about to; unless the build was told another for it. */
export const atServer = (path: string, setting?: string) =>
  setting || useGlobalData(UserStore).serverConfig.baseURL + path
