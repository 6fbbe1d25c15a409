import {setStringAsync} from 'expo-clipboard'
import Copy from 'lucide-react-native/icons/copy'
import {Press} from '@/component/press'
import {DefaultTheme} from '@/component/theme'
import {Toast} from '@/component/toast'

/** Puts a text on the clipboard, as a rule the number it stands behind. */
export function CopyButton({text}: {text: string}) {
  async function copy() {
    try {
      await setStringAsync(text)
      Toast.show('复制成功')
    } catch {
      Toast.show('复制失败，请长按文字复制')
    }
  }
  return (
    <Press
      label={`复制${text}`}
      reach={{left: 15, right: 20, top: 10, bottom: 10}}
      onPress={copy}
      style={{marginLeft: 6}}
    >
      <Copy size={14} strokeWidth={1.75} color={DefaultTheme.colors.tertiaryInfoColor} />
    </Press>
  )
}
