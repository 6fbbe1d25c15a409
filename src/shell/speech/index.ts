import {Platform} from 'react-native'
import {messageOf} from '@/component/dialogs/busy'
import {Toast} from '@/component/dialogs/toast'
import {speech} from '@/platform/speech'

export const setUpSpeech = () => speech.wake().catch(error => qxlog(`speech: ${messageOf(error)}`))

export const SpeechSynthesizer = {
  /** What a scan has found, so that nobody has to look. A computer may have no voice: there it is shown as well. */
  startSpeech(text: string) {
    speech.say(text)
    if (Platform.OS === 'web') Toast.show(text, 1)
  },
}
