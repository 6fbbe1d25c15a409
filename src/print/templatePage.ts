import {envConfig} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {atServer} from '@/core/session/atServer'
import {UserStore} from '@/core/session/userStore'

/** The page on which a printer's templates are chosen. One that is hosted elsewhere doesn't hear of the session. */
export function templatePage(query: string) {
  const address = atServer('cloudprint/#/?', envConfig.printerServerUrl) + query
  return useGlobalData(UserStore).isOwnServer(address) ? address : withoutSecrets(address)
}
