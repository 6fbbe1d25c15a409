// @vitest-environment happy-dom
import {cleanup, fireEvent, screen, waitFor, within} from '@testing-library/react'
import {afterEach, beforeEach, expect, test, vi} from 'vitest'
import {UserApi} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {container, useGlobalData} from '@/core/inject'
import {AppLaunchState, UserStore} from '@/core/session/userStore'
import {IndustryScreen} from '@/shell/industry'
import {appWithServer, refusal, show} from './appWithServer'

/**
 * Covers the screen on which a new factory chooses what it works with. The choice is sent to the
 * server, and the app may move on only with what the server holds. Before a test the owner is
 * signed in, the launch state is set to the question and the screen is shown; `confirm` and `say`
 * then press through its dialogs.
 */
const saving = 'qz-fac-erp-config-param-saveOwnerVal'
let app: ReturnType<typeof appWithServer>
let ownerId: string | undefined

beforeEach(async () => {
  // Only the clock is faked, so the waits of the testing library still run in real time.
  vi.useFakeTimers({toFake: ['Date']})
  app = appWithServer()
  ownerId = (await app.signIn()).unitId
  // The requests of the sign-in are dropped, so that `sent[0]` is the first one the screen makes.
  app.sent.length = 0
  useGlobalData(UserStore).setLaunchState(AppLaunchState.AppLaunchStateIndustry)
  show(IndustryScreen)
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

/** Answers the dialog that is shown. */
async function say(text: string) {
  const dialog = await screen.findByRole('alertdialog')
  within(dialog).getByText(text)
  fireEvent.click(within(dialog).getByRole('button', {name: '确定'}))
  // The closed dialog has to be gone before the next is looked for, or the search by role could
  // find the old one or two at once.
  await waitFor(() => expect(dialog.isConnected).toBe(false))
}
function confirm(title: string) {
  // Two presses within a second count as one.
  vi.advanceTimersByTime(1000)
  fireEvent.click(screen.getByRole('button', {name: '确定'}))
  return say(`当前选择【${title}】，确定后将无法修改!`)
}

test('a choice counts once the server has it; a refused one stays chosen', async () => {
  app.answers[saving] = refusal
  fireEvent.click(screen.getByRole('radio', {name: '毛纱'}))
  await confirm('毛纱')
  await say(refusal.msg)
  const params = useGlobalData(BizParamsStore)
  const userStore = useGlobalData(UserStore)
  // After a refusal neither the parameter nor the launch state may have changed.
  expect([params.isKnit, userStore.launchState]).toEqual([false, AppLaunchState.AppLaunchStateIndustry])
  expect(screen.getByRole('radio', {name: '毛纱'}).getAttribute('aria-checked')).toBe('true')
  expect(app.sent[0].jsonParam).toEqual({
    ownerKind: '7',
    data: [{code: 'type_of_production_item', domainKind: 'business', ownerId, val: '2'}],
  })

  app.answers[saving] = {code: 0}
  await confirm('毛纱')
  await waitFor(() => expect(userStore.launchState).toBe(AppLaunchState.AppLaunchStateLogIn))
  expect(params.isKnit).toBe(true)
})

test('what was chosen on another phone meanwhile holds, and the app goes on', async () => {
  const choice = {code: 'type_of_production_item', domainKind: 'business', ownerId, val: '3'}
  const jsonParam = {ownerKind: '7', data: [choice]}
  // The value '3' reaches the server behind the back of the open screen, which still offers a
  // choice.
  await container.resolve(UserApi).updateSysParam({jsonParam})
  // Nothing was tapped before, so this is the choice the screen starts with.
  await confirm('布料')
  await say('生产类型确定后不能修改')
  const userStore = useGlobalData(UserStore)
  await waitFor(() => expect(userStore.launchState).toBe(AppLaunchState.AppLaunchStateLogIn))
  // The server's '3' wins over what was confirmed here.
  expect(useGlobalData(BizParamsStore).isIndustryBoth).toBe(true)
})
