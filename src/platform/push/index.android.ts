import * as Notifications from 'expo-notifications'
import type {PushService} from './pushService'

export const pushService: PushService = {
  clientId: async () => String((await Notifications.getDevicePushTokenAsync()).data ?? ''),
  onClientId: listener => Notifications.addPushTokenListener(({data}) => listener(String(data))),
  stop: () => Notifications.unregisterForNotificationsAsync(),
}
