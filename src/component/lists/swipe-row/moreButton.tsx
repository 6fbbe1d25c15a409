import EllipsisVertical from 'lucide-react-native/icons/ellipsis-vertical'
import {useRef, useState} from 'react'
import {Pressable, StyleSheet, type ViewInstance} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {openMenu} from '@/component/dialogs/popover-menu'
import type {SwipeAction} from './index'

const {colors} = DefaultTheme

type Props = {actions: SwipeAction[]; isShown: boolean; onChoose: (action: SwipeAction) => void}

/** The way to a row's actions without pushing it aside. It shows under the mouse, and when the Tab key reaches it. */
export function MoreButton({actions, isShown, onChoose}: Props) {
  const button = useRef<ViewInstance>(null)
  const [isFocused, setFocused] = useState(false)
  const isVisible = isShown || isFocused

  async function open() {
    const options = actions.map(({text, type}) => ({
      title: text,
      color: type === 'delete' ? colors.redColor : undefined,
    }))
    const chosen = await openMenu(button, options)
    const action = chosen === undefined ? undefined : actions[chosen]
    if (action) onChoose(action)
  }
  return (
    <Pressable
      ref={button}
      role="button"
      aria-label="更多操作"
      onPress={open}
      onFocus={() => setFocused(true)}
      onBlur={() => setFocused(false)}
      style={[styles.button, {opacity: isVisible ? 1 : 0, pointerEvents: isVisible ? 'auto' : 'none'}]}
    >
      {isVisible && <EllipsisVertical size={r(12)} color={colors.secondaryInfoColor} />}
    </Pressable>
  )
}

const styles = StyleSheet.create({
  button: {
    position: 'absolute',
    right: 0,
    top: '50%',
    // No wider than the edge of a card: what ends there stays in sight.
    width: r(12),
    height: 36,
    marginTop: -18,
    alignItems: 'center',
    justifyContent: 'center',
    borderTopLeftRadius: 8,
    borderBottomLeftRadius: 8,
    backgroundColor: colors.divideLineColor,
  },
})
