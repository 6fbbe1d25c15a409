import {observable, runInAction} from 'mobx'
import {observer} from 'mobx-react-lite'
import {type ReactNode, type Ref, useEffect, useImperativeHandle, useRef, useState} from 'react'
import {
  Dimensions,
  FlatList,
  Pressable,
  type StyleProp,
  StyleSheet,
  type TextStyle,
  View,
  type ViewInstance,
  type ViewStyle,
} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer, type Rect} from '@/component/dialogs/overlay/layers'
import {placeOf} from '@/component/dialogs/popover-menu'

const {colors, radius} = DefaultTheme
const defaultHeight = 180

export type SearchDropdownMethods = {handleButtonPress: () => void}

type Props = {
  /** The owner opens the list through this. */
  ref?: Ref<SearchDropdownMethods>
  /** The field that the list belongs to. */
  children: ReactNode
  options: readonly string[]
  onSelect: (index: number, text: string) => void
  renderRow?: (text: string, index: number) => ReactNode
  renderSeparator?: () => ReactNode
  dropdownStyle?: {height?: number; width?: number}
  dropdownTextStyle?: StyleProp<TextStyle>
  /** For the option at `defaultIndex`. */
  dropdownTextHighlightStyle?: StyleProp<TextStyle>
  defaultIndex?: number
  showsVerticalScrollIndicator?: boolean
  /** Answers false when the list is to stay away. */
  onDropdownWillShow?: () => boolean
  /** Answers false when the list is to stay. */
  onDropdownWillHide?: () => boolean
}

/** Suggestions beside the field they belong to, in which one goes on typing. */
export function SearchDropdownView({ref, children, ...list}: Props) {
  const anchor = useRef<ViewInstance>(null)
  const isOpen = useRef(false)
  // The list stands outside of this view: it follows the options through this.
  const [current] = useState(() => observable.box(list, {deep: false}))
  useEffect(() => runInAction(() => current.set(list)))

  async function handleButtonPress() {
    if (isOpen.current || list.onDropdownWillShow?.() === false) return
    isOpen.current = true
    const rect = await placeOf(anchor)
    await openLayer(
      close => <Suggestions current={current} onClose={() => list.onDropdownWillHide?.() !== false && close()} />,
      {edge: 'center', anchor: rect, containerStyle: besides(rect, list.dropdownStyle), keepsFocus: true},
    )
    isOpen.current = false
  }
  useImperativeHandle(ref, () => ({handleButtonPress}))

  return (
    <View ref={anchor} collapsable={false}>
      {children}
    </View>
  )
}

/** Below the field where there is room, else above it; from its left end, or flush with its right one. */
function besides({x, y, width, height}: Rect, {height: listHeight = defaultHeight} = {}): ViewStyle {
  const window = Dimensions.get('window')
  const isBelow = window.height - y - height >= listHeight
  const isLeft = window.width - x >= x
  return {
    top: isBelow ? y + height + 2 : undefined,
    bottom: isBelow ? undefined : window.height - y + 2,
    left: isLeft ? x + 10 : undefined,
    right: isLeft ? undefined : window.width - x - width,
  }
}

type SuggestionsProps = {current: {get: () => Omit<Props, 'children' | 'ref'>}; onClose: () => void}

const Suggestions = observer(({current, onClose}: SuggestionsProps) => {
  const {options, onSelect, dropdownStyle, renderRow, renderSeparator, ...look} = current.get()
  if (!options.length) return null
  return (
    <FlatList
      role="list"
      data={options}
      keyExtractor={(_, index) => String(index)}
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={look.showsVerticalScrollIndicator ?? true}
      style={[styles.list, {maxHeight: dropdownStyle?.height ?? defaultHeight, width: dropdownStyle?.width}]}
      ItemSeparatorComponent={() => renderSeparator?.() ?? <DividerLineH />}
      renderItem={({item, index}) => (
        <Pressable
          role="button"
          onPress={() => {
            onSelect(index, item)
            onClose()
          }}
        >
          {renderRow?.(item, index) ?? (
            <Txt
              color={index === look.defaultIndex ? colors.primaryThemeColor : undefined}
              style={[
                {padding: 12},
                look.dropdownTextStyle,
                index === look.defaultIndex && look.dropdownTextHighlightStyle,
              ]}
            >
              {item}
            </Txt>
          )}
        </Pressable>
      )}
    />
  )
})

const styles = StyleSheet.create({
  list: {
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryBackgroundColor,
    boxShadow: '0 4px 16px rgba(0, 0, 0, 0.16)',
  },
})
