import {getAvailableVoicesAsync, speak, stop} from 'expo-speech'

/** The device's own voice, on a phone and in a browser alike. */
export const speech = {
  /** The voice takes a moment to wake; the first word would come late. */
  async wake() {
    await getAvailableVoicesAsync()
  },
  /** Breaks off what is still being said: the newest matters. */
  say(text: string) {
    stop()
    speak(text, {language: 'zh-CN'})
  },
}
