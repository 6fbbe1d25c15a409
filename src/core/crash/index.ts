import {PRODUCT_ENVIRONMENT} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {atServer} from '@/core/session/atServer'
import {UserStore} from '@/core/session/userStore'
import {appVersion} from '@/platform/app-info'
import {handleUncaughtErrors} from '@/platform/crash'

type CrashUser = {id?: string; username?: string}

let user: CrashUser = {}

/** Whom the next reports name. */
export function setCrashUser(next: CrashUser) {
  user = next
}

/** From now on an error that nobody caught is reported and logged, and the app goes on. */
export function initSDK() {
  const {mobile, uniCode} = useGlobalData(UserStore).user
  setCrashUser({id: mobile, username: uniCode})
  handleUncaughtErrors(noteError)
}

/** `tags` tell what it belongs to. */
export function noteError(error: any, isFatal: boolean, tags?: Record<string, unknown>) {
  if (!error) return qxlog('[error] no error')
  const {name = '', message = String(error), componentStack = '', stack = ''} = error
  const failure = withoutSecrets({name, message, componentStack, stack})
  qxlog(`[error] ${isFatal ? 'Fatal:' : ''} ${name} ${failure.message} ${componentStack}  ${failure.stack}`)
  report({...failure, isFatal, tags})
}

function report(failure: object) {
  fetch(atServer('clog/crash', process.env.EXPO_PUBLIC_CRASH_SERVER), {
    method: 'POST',
    headers: {'Content-Type': 'application/json'},
    body: JSON.stringify({...failure, user, environment: PRODUCT_ENVIRONMENT, version: appVersion}),
  }).catch(error => qxlog(`crash report: ${error}`))
}
