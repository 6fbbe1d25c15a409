import {type ReactNode, type Ref, useImperativeHandle, useRef} from 'react'
import type {ViewInstance, ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {openMenu} from '@/component/dialogs/popover-menu'

export type DropdownMenuMethods = {handleButtonPress: () => void}

type Props = {
  ref?: Ref<DropdownMenuMethods>
  /** What is pressed to open the menu. */
  children: ReactNode
  options: string[]
  onSelect: (place: number, text: string) => void
  /** Draws an option in its own way. */
  renderRow?: (text: string, place: number) => ReactNode
  /** The menu's size. It is lower when it has few options. */
  dropdownStyle?: ViewStyle
  /** The menu opens only when this answers true. */
  onDropdownWillShow?: () => boolean
}

/** A value beside which a short list opens. */
export function DropdownMenu({ref, children, options, onSelect, renderRow, dropdownStyle, onDropdownWillShow}: Props) {
  const anchor = useRef<ViewInstance>(null)
  const {height, ...style} = dropdownStyle ?? {}

  async function handleButtonPress() {
    if (onDropdownWillShow && !onDropdownWillShow()) return
    const rows = options.map((title, place) => ({title, content: renderRow?.(title, place)}))
    const chosen = await openMenu(anchor, rows, height === undefined ? style : {...style, maxHeight: height})
    if (chosen !== undefined) onSelect(chosen, options[chosen] ?? '')
  }
  useImperativeHandle(ref, () => ({handleButtonPress}))

  return (
    <Press ref={anchor} onPress={handleButtonPress}>
      {children}
    </Press>
  )
}
