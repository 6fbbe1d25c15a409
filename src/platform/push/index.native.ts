import * as Notifications from 'expo-notifications'
import type {PushService} from './pushService'

export const pushService: PushService = {
  async clientId() {
    // Whoever refuses still has an id; he just sees no messages.
    await Notifications.requestPermissionsAsync()
    return String((await Notifications.getDevicePushTokenAsync()).data ?? '')
  },
  onClientId: listener => Notifications.addPushTokenListener(({data}) => listener(String(data))),
  stop: () => Notifications.unregisterForNotificationsAsync(),
  setBadge: count => Notifications.setBadgeCountAsync(count),
  addChannel: id =>
    Notifications.setNotificationChannelAsync(id, {name: id, importance: Notifications.AndroidImportance.DEFAULT}),
}
