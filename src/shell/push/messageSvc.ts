import {UserApi} from '@/core/api'
import {singletonStore} from '@/core/store'
import {pushService} from '@/platform/push'
import {GetuiModule} from './getuiModule'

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
    await GetuiModule.initPush()
    await GetuiModule.clientId(this.register)
  }

  async stop() {
    registration?.remove()
    registration = undefined
    await GetuiModule.status(status => {
      if (status === '1') GetuiModule.destroy()
    })
  }

  private register(id: string) {
    if (!id) return
    this.clientId = known = id
    this.uploadClientId()
  }

  async uploadClientId() {
    if (!this.clientId) return qxlog('uploadClientId:null:null')
    qxlog(`uploadClientId:${JSON.stringify(this.clientId)}`)
    this.userApi.uploadClientId({cid: this.clientId})
  }
}
