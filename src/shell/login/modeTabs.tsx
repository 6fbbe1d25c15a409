import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import Svg, {Path} from 'react-native-svg'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useLocalStore} from '@/core/inject'
import type {LoginStore} from './loginStore'

const {colors} = DefaultTheme

const height = 56
const modes = [
  {title: '验证码登录', byPhone: true},
  {title: '密码登录', byPhone: false},
]

/** The card's upper edge: it rises to the chosen way of signing in. */
export const ModeTabs = observer(({width}: {width: number}) => {
  const {loginByPhone, updateLoginType} = useLocalStore<LoginStore>()
  return (
    <View role="tablist" style={styles.tabs}>
      <CardTop width={width} isLeft={loginByPhone} />
      {modes.map(({title, byPhone}) => {
        const isChosen = byPhone === loginByPhone
        return (
          <Pressable
            key={title}
            role="tab"
            aria-selected={isChosen}
            onPress={() => updateLoginType(byPhone)}
            style={[styles.tab, !isChosen && {paddingTop: 8}]}
          >
            <Txt size={isChosen ? 17 : 15} bold={isChosen} color={isChosen ? undefined : colors.secondaryInfoColor}>
              {title}
            </Txt>
            <View style={[styles.mark, !isChosen && {opacity: 0}]} />
          </Pressable>
        )
      })}
    </View>
  )
})

/** Drawn for the left tab, and mirrored for the right one. */
function CardTop({width, isLeft}: {width: number; isLeft: boolean}) {
  const middle = width / 2
  const slope = `C${middle + 10} 0 ${middle + 2} ${height} ${middle + 28} ${height}`
  return (
    <Svg width={width} height={height} style={[styles.top, !isLeft && {transform: [{scaleX: -1}]}]}>
      <Path
        d={`M${middle} 8 H${width - 16} a16 16 0 0 1 16 16 V${height} H${middle} Z`}
        fill={colors.depthBgInfoColor}
        fillOpacity={0.72}
      />
      <Path d={`M0 ${height} V16 a16 16 0 0 1 16 -16 H${middle - 14} ${slope} Z`} fill={colors.depthBgInfoColor} />
    </Svg>
  )
}

const styles = StyleSheet.create({
  tabs: {height, flexDirection: 'row'},
  top: {position: 'absolute', top: 0, left: 0},
  tab: {flex: 1, alignItems: 'center', justifyContent: 'center', gap: 4, paddingTop: 10},
  mark: {width: 16, height: 3, borderRadius: 2, backgroundColor: colors.redColor},
})
