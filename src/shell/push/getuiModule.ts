import {messageOf} from '@/component/dialogs/busy'
import {appVersion} from '@/platform/app-info'
import {pushService} from '@/platform/push'

type Answer<T> = (answer: T) => void

let clientId = ''
let isRunning = false

/** What fails is only logged: nobody waits for a message that doesn't come. */
async function attempt(work: () => Promise<unknown>) {
  try {
    await work()
  } catch (error) {
    qxlog(`push: ${messageOf(error)}`)
  }
}

async function begin() {
  isRunning = false
  clientId = await pushService.clientId()
  isRunning = true
}

async function end() {
  isRunning = false
  await pushService.stop()
}

/** The phone's own service has nothing of the kind. */
const missing = (operation: string) => async () => qxlog(`push: no ${operation} here`)

/** The push service's operations. Those that answer something tell it to their last argument. */
export const GetuiModule = {
  initPush: () => attempt(begin),
  resume: () => attempt(begin),
  destroy: () => attempt(end),
  clientId: async (tell: Answer<string>) => tell(clientId),
  /** "1" while it runs. */
  status: async (tell: Answer<string>) => tell(isRunning ? '1' : '0'),
  /** It comes with the app. */
  version: async (tell: Answer<string>) => tell(appVersion),
  setChannelId: (id: string) => attempt(() => pushService.addChannel(id)),
  setBadge: (count: number) => attempt(() => pushService.setBadge(count)),
  resetBadge: () => attempt(() => pushService.setBadge(0)),
  async registerDeviceToken(token: string) {
    clientId = token
  },
  runBackgroundEnable: missing('runBackgroundEnable'),
  lbsLocationEnable: missing('lbsLocationEnable'),
  bindAlias: missing('bindAlias'),
  unbindAlias: missing('unbindAlias'),
  setTag: missing('setTag'),
  setPushModeForOff: missing('setPushModeForOff'),
  sendMessage: missing('sendMessage'),
  async sendFeedbackMessage(_task: string, _message: string, _action: string, tell: Answer<boolean>) {
    await missing('sendFeedbackMessage')()
    tell(false)
  },
  voipRegistration: missing('voipRegistration'),
}
