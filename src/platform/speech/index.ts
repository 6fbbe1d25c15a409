import {getAvailableVoicesAsync, speak, stop} from 'expo-speech'
import {Platform} from 'react-native'

/** Some browsers have no voice: what is said stands on the screen too. */
const isMute = () => Platform.OS === 'web' && !('speechSynthesis' in globalThis)

/** The device's own voice, on a phone and in a browser alike. */
export const SpeechSynthesizer = {
  /** The voice takes a moment to wake; the first word would come late. */
  setUp() {
    if (!isMute()) getAvailableVoicesAsync().catch(error => qxlog(`speech: ${error}`))
  },
  /** Breaks off what is still being said: the newest matters. */
  startSpeech(text: string) {
    if (isMute()) return
    stop()
    speak(text, {language: 'zh-CN'})
  },
}
