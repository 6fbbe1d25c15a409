import Check from 'lucide-react-native/icons/check'
import {Pressable, StyleSheet, View} from 'react-native'
import {TickBox} from '@/component/basics/check-box'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {tickBySpace} from '@/component/lists/list-keys'

const {colors, chosen, list} = DefaultTheme

/** One record is picked by a tap, one is ticked and may be changed, or several are ticked. */
export type ChooseMode = 'pick' | 'single' | 'multiple'

type Props = {
  name: string
  mode: ChooseMode
  isTicked: boolean
  isLast: boolean
  /** Only to be seen. */
  isFixed?: boolean
  onPress: () => void
}

const roles = {pick: 'button', single: 'radio', multiple: 'checkbox'} as const

export const ChooseRow = ({name, mode, isTicked, isLast, isFixed, onPress}: Props) => (
  <View>
    <Pressable
      role={roles[mode]}
      aria-checked={mode === 'pick' ? undefined : isTicked}
      disabled={isFixed}
      onPress={onPress}
      {...(mode !== 'pick' && {onKeyDown: tickBySpace})}
      style={({pressed}) => [
        styles.row,
        pressed && {backgroundColor: colors.cardBackgroundColor},
        isFixed && {opacity: 0.4},
      ]}
    >
      <Txt size={15} numberOfLines={2} color={isTicked ? chosen.text : undefined} style={{flex: 1}}>
        {name}
      </Txt>
      {mode === 'multiple' && <TickBox isTicked={isTicked} />}
      {mode === 'single' && isTicked && <Check size={18} color={chosen.text} />}
    </Pressable>
    {!isLast && <DividerLineH style={{marginLeft: r(16)}} />}
  </View>
)

const styles = StyleSheet.create({
  row: {height: list.listHeightLg, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: r(16)},
})
