import {Platform} from 'react-native'
import {alertUtil} from '@/component/dialogs/alert'
import {BizParamsStore} from '@/core/bizParamsStore'
import {PRODUCT_ENVIRONMENT} from '@/core/env'
import {useGlobalData} from '@/core/inject'
import {withoutSecrets} from '@/core/log/withoutSecrets'
import {PermissionSvc} from '@/core/permissionSvc'
import {type ApiResult, NetErrorType, QXError, type RequestRecord, request} from '@/core/request/client'
import {signOut} from '@/core/session/signOut'
import {UserStore} from '@/core/session/userStore'

/** Tells the request client whose requests it sends, and where to. Done anew whenever the app shows another face. */
export function setUpRequests(userStore: UserStore) {
  qxnetworklog(`环境参数 PRODUCT_ENVIRONMENT: ${PRODUCT_ENVIRONMENT}`)
  request.init()
  request.setRequestConfig({
    ...userStore.serverConfig,
    timeout: 15_000,
    repeatTimes: 0,
    commonParams: {},
    // Without encryption only to the server that the user has typed, or that the build was told.
    isAllowed: url => isEncrypted(url) || userStore.isOwnServer(url),
    requestInterceptor(params, url) {
      const all = {...params, ...userStore.requestCommonParams()}
      const sent = userStore.isOwnServer(url) ? all : withoutSecrets(all)
      qxnetworklog('请求参数')
      qxnetworklog(JSON.stringify(withoutSecrets(sent)))
      return sent
    },
    resultErrorInterceptor(error, {response}) {
      if (response?.msg) error.message = response.msg
      return error
    },
    defaultResultFilterInterceptor: answer => filterResult(answer, userStore),
    logInterceptor: logResult,
  })
}

/** A browser decides by itself which addresses a page may ask. */
const isEncrypted = (url: string) => Platform.OS === 'web' || url.startsWith('https:')

const expiryMessage = '会话已失效，请重新登录'
const expiryIds = ['session_expired', 'gateway_sessionid_illegal']

async function filterResult(answer: ApiResult, sender: UserStore): Promise<ApiResult> {
  const {code, msg, msgId, data} = answer
  if (msg === expiryMessage || expiryIds.includes(msgId ?? '')) {
    // What was sent before a sign-out says nothing of the session that has begun since, and a printer that is still at
    // work has none. A screen often sends several requests at once, and each is answered so.
    if (sender === useGlobalData(UserStore) && sender.user.sessionId)
      alertUtil.alert(msg || expiryMessage, signOut, {unique: true})
    // The user has been told: an empty message keeps the screen's own dialog silent.
    throw new QXError({message: '', type: NetErrorType.requestSettingError})
  }
  // A right was taken away meanwhile: what needs it goes from the screens.
  if (msgId === 'no_right') useGlobalData(PermissionSvc).refresh()
  if (sender === useGlobalData(UserStore)) useGlobalData(PermissionSvc).hear(answer.rights)
  // Something was switched on or off on another phone.
  if (msgId === 'settings') await useGlobalData(BizParamsStore).refresh()
  if (code < 0) throw new QXError({message: msg, errorCode: code, msgId, data, type: NetErrorType.requestSettingError})
  return answer
}

function logResult({requestData, responseData, error, status, time}: RequestRecord) {
  const mark = error || (responseData?.code ?? 0) < 0 ? 'x' : '√'
  const outcome = `${mark} (${status ?? '未响应'}) ${time}ms globalId ${responseData?.globalId ?? ''}`
  qxnetworklog(`start${'-'.repeat(30)}`)
  qxnetworklog(`请求反馈 ${requestData.apiKey} ${outcome}`)
  if (error instanceof Error && error.cause) qxnetworklog(`原因 ${error.cause}`)
  qxnetworklog(`end${'-'.repeat(32)}\n\n`)
}
