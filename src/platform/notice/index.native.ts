import {dismissNotificationAsync, scheduleNotificationAsync} from 'expo-notifications'
import type {Notice} from './index'

/** The newer one takes the place of the older. */
const identifier = 'printing'

export const notice: Notice = {
  show: body => scheduleNotificationAsync({identifier, content: {title: '打印', body}, trigger: null}),
  hide: () => dismissNotificationAsync(identifier),
}
