import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Press} from '@/component/basics/press'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import type {Entry} from '@/entries/entry'

type Props = Pick<Entry, 'title' | 'icon'> & {
  /** Of the icon, and of the ground that it stands on. */
  color: string
  tint: string
  badge?: ReactNode
  onPress: () => void
  style: StyleProp<ViewStyle>
}

export const EntryTile = ({title, icon: Icon, color, tint, badge, onPress, style}: Props) => (
  <Press label={title} onPress={onPress} style={[styles.tile, style]}>
    <View style={[styles.icon, {backgroundColor: tint}]}>
      <Icon size={r(22)} strokeWidth={1.75} color={color} />
      {badge}
    </View>
    <Txt size={12} numberOfLines={2} style={{marginTop: 6, textAlign: 'center'}}>
      {title}
    </Txt>
  </Press>
)

const styles = StyleSheet.create({
  tile: {alignItems: 'center'},
  icon: {width: r(44), height: r(44), borderRadius: r(14), alignItems: 'center', justifyContent: 'center'},
})
