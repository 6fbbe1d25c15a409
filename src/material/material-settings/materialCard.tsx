import Trash2 from 'lucide-react-native/icons/trash-2'
import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {Swatch} from '@/component/basics/swatch'
import {DefaultTheme, r} from '@/component/basics/theme'
import {OneLine, Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {MaterialUsageEntry, UsageDetail} from '../bill-of-materials/usageEntry'
import {picturesOf} from '../chosenPictures'

const {colors, radius} = DefaultTheme

/** What one usage says on its chip. */
export type UsageChip = {key: string; num: string; name?: string; swatch?: string}

type Props = {
  entry: MaterialUsageEntry
  chips: UsageChip[]
  onPress: () => void
  /** A tap on a chip, where it does something else. */
  onChip?: () => void
  onDelete: () => void
}

/** A material that garments of one colour take, with its usages. */
export const MaterialCard = observer(({entry: {materialInfo, details}, chips, onPress, onChip, onDelete}: Props) => {
  const {code, name} = materialInfo
  const title = [code, name].filter(Boolean).join(' | ')
  const area = details.find((detail: UsageDetail) => detail.dosageAreaName)?.dosageAreaName
  return (
    <Pressable
      onPress={onPress}
      style={({pressed}) => [styles.card, pressed && {backgroundColor: colors.cardBackgroundColor}]}
    >
      <MaterialPicture pictures={picturesOf(materialInfo)} area={area} />
      <View style={{flex: 1, gap: 6}}>
        <Txt bold numberOfLines={2}>
          {title}
        </Txt>
        {details.length ? (
          <View style={styles.chips}>
            {chips.map(({key, ...chip}) => (
              <Press key={key} disabled={!onChip} role={onChip ? 'button' : undefined} reach={4} onPress={onChip}>
                <Chip {...chip} />
              </Press>
            ))}
          </View>
        ) : (
          <Txt size={13} color={colors.redColor}>
            {'请补充颜色及用量信息 >'}
          </Txt>
        )}
      </View>
      <Press label={`删除${title}`} reach={20} onPress={onDelete} style={{alignSelf: 'center'}}>
        <Trash2 size={18} strokeWidth={1.75} color={colors.tertiaryInfoColor} />
      </Press>
    </Pressable>
  )
})

type PictureProps = {pictures: Parameters<typeof ImageThumbView>[0]['url']; area?: string}

/** What it is used for stands at the picture's foot. */
export const MaterialPicture = ({pictures, area}: PictureProps) => (
  <View style={styles.picture}>
    <ImageThumbView url={pictures} style={StyleSheet.absoluteFill} />
    {!!area && (
      <View style={styles.area}>
        <OneLine size={9} color={colors.depthBgInfoColor}>
          {area}
        </OneLine>
      </View>
    )}
  </View>
)

/** Without a name it still lacks its colour number. */
const Chip = ({num, name, swatch}: Omit<UsageChip, 'key'>) => (
  <View style={styles.chip}>
    <Txt size={12} figures color={colors.secondaryInfoColor}>
      {num}
    </Txt>
    {!!swatch && <Swatch color={swatch} size={8} />}
    <Txt size={12} figures color={name ? colors.secondaryInfoColor : colors.redColor} style={{flexShrink: 1}}>
      {name ?? '色号'}
    </Txt>
  </View>
)

const styles = StyleSheet.create({
  card: {flexDirection: 'row', gap: 10, paddingHorizontal: r(12), paddingVertical: 10},
  picture: {width: 40, height: 40, overflow: 'hidden', borderRadius: radius.radiusXs},
  area: {
    position: 'absolute',
    left: 0,
    right: 0,
    bottom: 0,
    alignItems: 'center',
    backgroundColor: colors.blackOpacityColor,
    pointerEvents: 'none',
  },
  chips: {flexDirection: 'row', flexWrap: 'wrap', gap: 6},
  chip: {
    minHeight: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: 8,
    paddingVertical: 2,
    borderRadius: radius.radiusXs,
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
