import CirclePlus from 'lucide-react-native/icons/circle-plus'
import CircleX from 'lucide-react-native/icons/circle-x'
import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {IconButton} from '@/component/basics/icon-button'
import {Swatch} from '@/component/basics/swatch'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {TileSection} from '@/component/choosers/tile-section'
import {busy} from '@/component/dialogs/busy'
import type {ColorCardDetailStore} from './colorCardDetailStore'
import {openColorNumber} from './colorCardEditScreen'
import {type ColorNumber, hexColorOf} from './entries'

const {colors, radius} = DefaultTheme
const gap = 10

type Props = {store: ColorCardDetailStore; colorCardId: string}

/** The colours of a card: those that it offers, and the others. */
export const ColorNumbers = observer(({store, colorCardId}: Props) => {
  const open = (dictItem?: ColorNumber) =>
    openColorNumber({colorCardId, dictItem, confirmHandler: () => void busy(store.fetchColors)})
  return store.colors.map(({key, title, data}) => (
    <TileSection
      key={key}
      title={title}
      right={key === 'all' && <TextButton title="+添加颜色" onPress={() => open()} />}
      hint={data.length ? undefined : '暂无数据'}
      head={
        <View style={styles.tiles}>
          {data.map(color => (
            <ColorTile
              key={color.id}
              color={color}
              onPress={() => open(color)}
              onToggle={() =>
                busy(() =>
                  key === 'all' ? store.enableColorCardColor(color.id) : store.disableColorCardColor(color.id),
                )
              }
            />
          ))}
        </View>
      }
    />
  ))
})

type TileProps = {color: ColorNumber; onPress: () => void; onToggle: () => void}

function ColorTile({color, onPress, onToggle}: TileProps) {
  const {codeName, flag} = color
  const isOffered = flag === 1
  return (
    <View style={styles.cell}>
      <View style={styles.tile}>
        <Pressable role="button" onPress={onPress} style={({pressed}) => [styles.name, pressed && {opacity: 0.6}]}>
          <Swatch color={hexColorOf(color)} size={24} style={{borderRadius: 4}} />
          <Txt size={13} numberOfLines={2} style={{flex: 1}}>
            {codeName}
          </Txt>
        </Pressable>
        <IconButton
          icon={isOffered ? CircleX : CirclePlus}
          size={18}
          color={isOffered ? colors.tertiaryInfoColor : colors.primaryThemeColor}
          label={`${isOffered ? '删除' : '添加'}${codeName}`}
          onPress={onToggle}
        />
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  tiles: {flexDirection: 'row', flexWrap: 'wrap', marginHorizontal: -gap / 2},
  cell: {width: '50%', paddingHorizontal: gap / 2, paddingBottom: gap},
  tile: {
    flexDirection: 'row',
    alignItems: 'center',
    borderRadius: radius.radiusSm,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
  name: {flex: 1, height: 44, flexDirection: 'row', alignItems: 'center', gap: 8, paddingLeft: 10},
})
