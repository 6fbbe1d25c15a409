import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronUp from 'lucide-react-native/icons/chevron-up'
import {type RefObject, useRef, useState} from 'react'
import {type StyleProp, StyleSheet, type ViewInstance, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors} = DefaultTheme

type Props = {
  text: string
  /** Said by a screen reader before the text. */
  label?: string
  /** Shows what can be chosen; settles when that has gone. */
  onOpen: (anchor: RefObject<ViewInstance | null>) => Promise<unknown>
  style?: StyleProp<ViewStyle>
}

/** What is chosen now; a press shows what else there is. */
export function DropChoice({text, label = '', onOpen, style}: Props) {
  const anchor = useRef<ViewInstance>(null)
  const [isOpen, setIsOpen] = useState(false)
  const Arrow = isOpen ? ChevronUp : ChevronDown
  async function open() {
    setIsOpen(true)
    await onOpen(anchor)
    setIsOpen(false)
  }
  return (
    <Press
      ref={anchor}
      label={label + text}
      aria-expanded={isOpen}
      reach={{top: 6, bottom: 6}}
      onPress={open}
      style={[styles.choice, style]}
    >
      <Txt numberOfLines={1} figures color={colors.secondaryInfoColor} style={{flexShrink: 1}}>
        {text}
      </Txt>
      <Arrow size={16} strokeWidth={1.75} color={colors.tertiaryInfoColor} />
    </Press>
  )
}

const styles = StyleSheet.create({
  choice: {minHeight: 32, flexShrink: 1, flexDirection: 'row', alignItems: 'center', gap: 2},
})
