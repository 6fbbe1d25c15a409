import {
  AndroidImportance,
  dismissNotificationAsync,
  scheduleNotificationAsync,
  setNotificationChannelAsync,
} from 'expo-notifications'
import type {Notice} from './index'

/** The newer one takes the place of the older. */
const identifier = 'printing'

const title = '打印'

export const notice: Notice = {
  async show(body) {
    // Android's settings list messages by it, else under a name that isn't Chinese.
    await setNotificationChannelAsync(identifier, {name: title, importance: AndroidImportance.DEFAULT})
    await scheduleNotificationAsync({identifier, content: {title, body}, trigger: {channelId: identifier}})
  },
  hide: () => dismissNotificationAsync(identifier),
}
