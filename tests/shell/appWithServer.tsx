/*
 * Runs the app's own stores and screens in a test against the server code in the same process. A
 * stub in place of fetch hands each request to the server's api, records it, and lets a test put
 * its own answer first. Signing in goes through the app's login api as on a phone, and show
 * renders one screen inside the app's frame and navigation. The stores live in global data, so the
 * server has to be set up before a screen is shown.
 */
import {NavigationContainer} from '@react-navigation/native'
import {createNativeStackNavigator} from '@react-navigation/native-stack'
import {render} from '@testing-library/react'
import type {ComponentType} from 'react'
import {vi} from 'vitest'
import {AppFrame} from '@/appFrame'
import {LoginApi} from '@/core/api'
import {clearGlobalData, container, useGlobalData} from '@/core/inject'
import {PermissionSvc} from '@/core/permissionSvc'
import {sessionHeader} from '@/core/request/sessionHeader'
import {kLoginDataKey, type LoginInfo, UserStore} from '@/core/session/userStore'
import {appStorage} from '@/core/storage'
import {setUpRequests} from '@/shell/requestSetUp'
import {openHouse, ownerMobile} from '../../server/house'
import {operations} from '../../server/ops'
import {createApi} from '../../server/request/api'
import {onUnknownField} from '../../server/store/unknown'

/** The app's stores beside a real server, with a new factory in it unless one is given; nothing is stored on the phone yet. */
export function appWithServer(house = openHouse(':memory:')) {
  const answer = createApi(house, operations)
  onUnknownField(slip => console.error(slip))
  const sent: any[] = []
  const answers: Record<string, {code: number; msg?: string; data?: unknown; later?: Promise<unknown>}> = {}
  for (const name of ['qxlog', 'qxnetworklog']) vi.stubGlobal(name, () => {})
  type Sent = {body?: string; headers?: Record<string, string>}
  vi.stubGlobal('fetch', async (address: string, {body, headers}: Sent = {}) => {
    const inAddress = () => ({
      ...Object.fromEntries(new URL(address).searchParams),
      sessionId: headers?.[sessionHeader],
    })
    // Only a request without a body gets its session from the header; one with a body must carry
    // it among its fields.
    const fields = body ? JSON.parse(body) : inAddress()
    sent.push({address, ...fields})
    // An answer set by the test wins, and the server then never sees the request. With later, the
    // reply waits for that promise and is what it resolves to, or the answer itself if that is
    // empty.
    const answered = answers[fields.apiKey] ?? answer(fields, {address: 'http://files/', ip: ''})
    return new Response(JSON.stringify(('later' in answered && (await answered.later)) || answered))
  })
  for (const key of Object.keys(localStorage)) appStorage.remove({key})
  restart()
  return {
    house,
    sent,
    /** What operations answer in place of the server's own answer. */
    answers,
    sentKeys: () => sent.map(({apiKey}) => apiKey.replace('qz-fact-erp-', '')),
    /** As the owner, with some of what the server tells of him changed. */
    async signIn(changes: LoginInfo = {}) {
      const loginApi = container.resolve(LoginApi)
      await loginApi.fetchVerifyCode({mobile: ownerMobile})
      const captcha = house.outbox.entries[0]?.text
      const {data} = await loginApi.loginByVerifyCode({mobile: ownerMobile, captcha})
      await appStorage.save({key: kLoginDataKey, data})
      // The changes reach only the store, while storage keeps what the server sent, so they are
      // gone after restart.
      useGlobalData(UserStore).setupLoginInfo({...data, ...changes})
      await useGlobalData(PermissionSvc).loadPermissionIds()
      return data
    },
  }
}

export const refusal = {code: -1, msg: '服务器维护中'}

/** All that lives in memory is gone, as after the app was closed. */
export function restart() {
  // Cleared first, so that the requests are set up with a new UserStore and not the old one.
  // Storage is left as it is.
  clearGlobalData()
  setUpRequests(useGlobalData(UserStore))
}

const {Navigator, Screen} = createNativeStackNavigator()

export const show = (screen: ComponentType<any>, params?: object) =>
  render(
    <AppFrame>
      <NavigationContainer>
        <Navigator screenOptions={{headerShown: false}}>
          <Screen name="shown" component={screen} initialParams={params} />
        </Navigator>
      </NavigationContainer>
    </AppFrame>,
  )
