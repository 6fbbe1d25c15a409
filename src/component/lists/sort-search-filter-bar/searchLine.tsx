import Search from 'lucide-react-native/icons/search'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {SearchBar} from '@/component/lists/search-bar'

const {colors} = DefaultTheme

/** A search goes on when its line is put away: what is `sought` stays in sight. */
export function SearchButton({sought, onPress}: {sought: string; onPress: () => void}) {
  const color = sought ? colors.primaryThemeColor : colors.secondaryInfoColor
  return (
    <Press
      label={sought ? `搜索：${sought}` : undefined}
      reach={{top: 12, bottom: 12, left: 6, right: 6}}
      onPress={onPress}
      style={styles.button}
    >
      <Search size={14} strokeWidth={1.75} color={color} />
      <Txt color={color} numberOfLines={1} style={styles.sought}>
        {sought || '搜索'}
      </Txt>
    </Press>
  )
}

/** The text that is typed, and the one that the list was last searched for. */
export function useSearch(onSearch?: (text: string) => void) {
  const [text, onChangeText] = useState('')
  const [sought, setSought] = useState('')
  const line = {
    text,
    onChangeText,
    onSearch(wanted: string) {
      setSought(wanted)
      onSearch?.(wanted)
    },
  }
  return {line, sought}
}

type Props = {
  text: string
  placeholder?: string
  onChangeText: (text: string) => void
  onSearch: (text: string) => void
  onCancel: () => void
}

/** Takes the place of a bar while the user searches. */
export const SearchLine = ({text, placeholder, onChangeText, onSearch, onCancel}: Props) => (
  <View style={{flex: 1, flexDirection: 'row', alignItems: 'center'}}>
    <SearchBar
      autoFocus
      filterHidden
      value={text}
      placeholder={placeholder}
      onChangeText={onChangeText}
      clearContent={() => {
        onChangeText('')
        onSearch('')
      }}
      onSubmitEditing={() => onSearch(text)}
      style={{flex: 1, paddingRight: 0}}
    />
    <TextButton title="取消" color={colors.secondaryInfoColor} onPress={onCancel} />
  </View>
)

const styles = StyleSheet.create({
  button: {flexDirection: 'row', alignItems: 'center', gap: 4},
  sought: {maxWidth: 90},
})
