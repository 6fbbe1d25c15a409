import type {PushService} from './pushService'

const key = 'pushClientId'

/** Nothing is pushed to a browser; the server can still tell one from the other. */
export const pushService: PushService = {
  async clientId() {
    const id = localStorage.getItem(key) ?? randomId()
    localStorage.setItem(key, id)
    return id
  },
  onClientId: () => ({remove() {}}),
  async stop() {},
  async setBadge() {},
  async addChannel() {},
}

const randomId = () =>
  [...crypto.getRandomValues(new Uint8Array(16))].map(byte => byte.toString(16).padStart(2, '0')).join('')
