import {messageOf} from '@/component/dialogs/busy'
import {UserApi} from '@/core/api'
import {singletonStore} from '@/core/store'
import {pushService} from '@/platform/push'

/** The one listener, however often people sign in and out: it belongs to the newest service. */
let registration: {remove: () => void} | undefined

/** Of this installation, whoever uses it: the next login tells it, though signing out has ended the service. */
let known: string | undefined

/** Learns under which id this installation can be reached. The next login tells the server, with the device record. */
@singletonStore
export class MessageSvc {
  clientId = known

  constructor(private userApi: UserApi) {}

  async start() {
    registration?.remove()
    registration = pushService.onClientId(this.register)
    try {
      this.register(await pushService.clientId())
    } catch (error) {
      qxlog(`push: ${messageOf(error)}`)
    }
  }

  async stop() {
    registration?.remove()
    registration = undefined
    await pushService.stop()
  }

  private register(id: string) {
    if (!id) return
    this.clientId = known = id
    this.uploadClientId()
  }

  async uploadClientId() {
    qxlog(`uploadClientId:${JSON.stringify(this.clientId ?? null)}`)
    if (this.clientId) this.userApi.uploadClientId({cid: this.clientId})
  }
}
