import Camera from 'lucide-react-native/icons/camera'
import X from 'lucide-react-native/icons/x'
import {Pressable, StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageView} from '@/component/pictures/image-view'
import {images} from '@/resource/img'

const {colors} = DefaultTheme

type PictureProps = {
  uri: string
  place: number
  radius?: number
  onPress: () => void
  onMove: (by: number) => void
  onRemove: () => void
}

/** A hold that ends in a move is no tap. */
const noTapAfterHold = {onLongPress: () => {}, delayLongPress: 200}

/** One picture of the grid. Shift with an arrow key moves it, as dragging does. */
export const PictureCell = ({uri, place, radius = 4, onPress, onMove, onRemove}: PictureProps) => (
  <View
    onKeyDown={({nativeEvent: {key, shiftKey}}) => {
      if (shiftKey && key === 'ArrowLeft') onMove(-1)
      if (shiftKey && key === 'ArrowRight') onMove(1)
    }}
  >
    <Pressable
      role="button"
      aria-label={`图片${place + 1}`}
      testID="grid-item__touch"
      onPress={onPress}
      {...noTapAfterHold}
    >
      <ImageView
        source={{uri}}
        defaultSource={images.placeholder}
        style={{width: '100%', aspectRatio: 1, borderRadius: radius}}
      />
    </Pressable>
    <Press label={`删除图片${place + 1}`} reach={6} onPress={onRemove} style={styles.remove}>
      <X size={12} strokeWidth={2.5} color={colors.navNormalInfoColor} />
    </Press>
  </View>
)

type AddProps = {count: number; most: number; radius?: number; onPress: () => void}

export const AddCell = ({count, most, radius = 4, onPress}: AddProps) => (
  <Press label="添加图片" onPress={onPress} style={[styles.add, {borderRadius: radius}]}>
    <Camera size={22} strokeWidth={1.5} color={colors.tertiaryInfoColor} />
    <Txt size={11} figures color={colors.tertiaryInfoColor}>
      {count}/{most}
    </Txt>
  </Press>
)

const styles = StyleSheet.create({
  remove: {
    position: 'absolute',
    top: 3,
    right: 3,
    width: 18,
    height: 18,
    borderRadius: 9,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.blackOpacityColor,
  },
  add: {
    width: '100%',
    aspectRatio: 1,
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: colors.primaryGroupBackgroundColor,
  },
})
