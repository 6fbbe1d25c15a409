import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {TickCircle} from '@/component/basics/check-box'
import {Press} from '@/component/basics/press'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type SwipeAction, SwipeRow} from '@/component/lists/swipe-row'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {yuan} from '@/core/numberUtil'
import type {ProductListRow} from './styleListStore'

const {colors, radius} = DefaultTheme

type Props = {
  row: ProductListRow
  pictures: ImageUrlItem[]
  /** At the right, with what a tap on it opens. */
  price?: {title: string; amount?: number; lacks?: string[]; onPress?: () => void}
  isTicked?: boolean
  /** Behind it, for what is rarely done. */
  actions: SwipeAction[]
  onPress: () => void
}

/** A line ends only between two names: a size that goes on below would be read as another one. */
const named = (names = '') => names.replaceAll(',', ',\u200b')

/** A style in the list of those who look after them. */
export const StyleCard = observer(({row, pictures, price, isTicked, actions, onPress}: Props) => {
  const {code, name, flag, fabricConfigFlag, accessoriesConfigFlag, qzCaption} = row
  const card = (
    <Pressable
      role={isTicked === undefined ? undefined : 'checkbox'}
      aria-checked={isTicked}
      onPress={onPress}
      style={({pressed}) => [styles.card, pressed && {backgroundColor: colors.cardBackgroundColor}]}
    >
      {isTicked !== undefined && <TickCircle isTicked={isTicked} />}
      <ImageThumbView url={pictures} style={styles.picture} />
      <View style={styles.text}>
        <View style={styles.line}>
          <Txt size={15} bold numberOfLines={3} style={{flexShrink: 1}}>
            {[code, name].filter(Boolean).join('   ')}
          </Txt>
          {flag === 0 && <Tag text="已停用" tone="off" />}
          {fabricConfigFlag === 0 && <Tag text="缺面料" tone="waiting" />}
          {accessoriesConfigFlag === 0 && <Tag text="缺辅料" tone="waiting" />}
        </View>
        <Txt size={12} numberOfLines={2} color={colors.secondaryInfoColor}>
          颜色：{named(qzCaption?.spec1Ids)}
        </Txt>
        <View style={styles.line}>
          <Txt size={12} numberOfLines={2} color={colors.secondaryInfoColor} style={{flex: 1, minWidth: 0}}>
            尺码：{named(qzCaption?.spec2Ids)}
          </Txt>
          {price && <Price {...price} />}
        </View>
        {!!price?.lacks?.length && (
          <Txt size={12} color={colors.redColor}>
            {`${price.title}不含没有价格的：${price.lacks.join('、')}`}
          </Txt>
        )}
      </View>
    </Pressable>
  )
  return (
    <View style={styles.frame}>
      <SwipeRow rightItems={actions}>{card}</SwipeRow>
    </View>
  )
})

const Price = ({title, amount = 0, onPress}: NonNullable<Props['price']>) => (
  <Press disabled={!onPress} role={onPress ? 'button' : undefined} reach={10} onPress={onPress}>
    <Txt size={12} figures color={colors.secondaryInfoColor}>
      {title}{' '}
      <Txt size={13} bold figures color={colors.redColor} style={onPress && {textDecorationLine: 'underline'}}>
        {yuan(amount)}
      </Txt>
    </Txt>
  </Press>
)

const styles = StyleSheet.create({
  frame: {marginHorizontal: r(8), marginTop: 8, borderRadius: radius.radiusSm, overflow: 'hidden'},
  card: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingVertical: 12,
    paddingHorizontal: r(12),
    backgroundColor: colors.primaryBackgroundColor,
  },
  picture: {width: 66, height: 66, borderRadius: radius.radiusXs},
  text: {flex: 1, gap: 4},
  line: {flexDirection: 'row', alignItems: 'center', gap: 6},
})
