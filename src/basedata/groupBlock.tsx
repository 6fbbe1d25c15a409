import {Pressable, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {TickCircle} from '@/component/basics/check-box'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type Tile, TileGrid} from '@/component/choosers/tile-grid'
import {tickBySpace} from '@/component/lists/list-keys'

const {colors} = DefaultTheme

type Props = {name?: string; isChosen: boolean; onChoose: () => void; tiles: Tile[]}

/** One of several groups: it is chosen whole, then its members can be left out one by one. */
export const GroupBlock = ({name, isChosen, onChoose, tiles}: Props) => (
  <Card>
    <View style={styles.head}>
      <Txt size={15} bold numberOfLines={2} style={{flex: 1}}>
        {name}
      </Txt>
      <Pressable
        role="radio"
        aria-checked={isChosen}
        aria-label={`选择${name}`}
        onPress={onChoose}
        onKeyDown={tickBySpace}
        style={styles.choose}
      >
        <TickCircle isTicked={isChosen} />
        <Txt size={13} color={colors.secondaryInfoColor}>
          选择
        </Txt>
      </Pressable>
    </View>
    <View style={{paddingHorizontal: r(12), paddingBottom: 2}}>
      <TileGrid tiles={tiles} />
    </View>
  </Card>
)

const styles = StyleSheet.create({
  head: {flexDirection: 'row', alignItems: 'center', paddingLeft: r(12)},
  choose: {height: 44, flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: r(12)},
})
