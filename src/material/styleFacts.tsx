import RefreshCw from 'lucide-react-native/icons/refresh-cw'
import {observer} from 'mobx-react-lite'
import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useGlobalData} from '@/core/inject'
import {UserStore} from '@/core/session/userStore'

const {colors} = DefaultTheme

export type StyleFact = {title: string; value?: string | number; color?: string}

type Props = {
  code?: string
  name?: string
  /** Texts, or what is drawn in their place. */
  tagged: readonly (readonly [tag: string, content: ReactNode])[]
  facts: readonly StyleFact[]
  onSync: () => void
}

/** What is known of a style, for whoever looks at it. */
export const StyleFacts = ({code, name, tagged, facts, onSync}: Props) => (
  <View style={styles.facts}>
    <View style={styles.line}>
      <View style={{flex: 1}}>
        <Txt size={15} bold>
          {code}
        </Txt>
        <Txt color={colors.secondaryInfoColor}>{name}</Txt>
      </View>
      <SyncButton onPress={onSync} />
    </View>
    {tagged.map(([tag, content]) => (
      <View key={tag} style={styles.tagged}>
        <Tag text={tag} tone="running" />
        <View style={{flex: 1}}>{typeof content === 'string' ? <Txt size={13}>{content}</Txt> : content}</View>
      </View>
    ))}
    <View style={styles.dashes} />
    <View style={styles.pairs}>
      {facts.map(({title, value, color = colors.primaryInfoColor}) => (
        <View key={title} style={styles.fact}>
          <Txt size={13} color={colors.secondaryInfoColor}>
            {title}
          </Txt>
          <Txt size={13} figures color={color} style={{flexShrink: 1}}>
            {value}
          </Txt>
        </View>
      ))}
    </View>
  </View>
)

/** Out of use while the factory tries the app with example data. */
const SyncButton = observer(({onPress}: {onPress: () => void}) => {
  const {isExploreMode} = useGlobalData(UserStore)
  return (
    <Press disabled={isExploreMode} onPress={onPress} style={[styles.sync, isExploreMode && {opacity: 0.5}]}>
      <RefreshCw size={14} color={colors.primaryThemeColor} />
      <Txt size={13} color={colors.primaryThemeColor}>
        同步禾帆
      </Txt>
    </Press>
  )
})

const styles = StyleSheet.create({
  facts: {gap: 10, paddingVertical: 12, paddingHorizontal: r(12), backgroundColor: colors.primaryBackgroundColor},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  tagged: {flexDirection: 'row', alignItems: 'flex-start', gap: 8},
  sync: {
    height: 32,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 12,
    borderWidth: 1,
    borderColor: colors.primaryThemeColor,
    borderRadius: 16,
  },
  dashes: {borderTopWidth: 1, borderStyle: 'dashed', borderColor: colors.dashLineColor},
  pairs: {flexDirection: 'row', flexWrap: 'wrap', rowGap: 10},
  // Two beside each other; a long one has a line of its own.
  fact: {minWidth: '50%', maxWidth: '100%', flexDirection: 'row', gap: 8, paddingRight: 8},
})
