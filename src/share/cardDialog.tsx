import {setStringAsync} from 'expo-clipboard'
import {StyleSheet, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {Toast} from '@/component/dialogs/toast'
import {ImageView} from '@/component/pictures/image-view'
import {innerNotice, isInner} from './innerAddress'

type Card = {title?: string; url: string; picture?: string}

const {colors, radius} = DefaultTheme

/** A browser can hand no app a card: the user sees it and passes its link on. */
export const showCard = ({title, url, picture}: Card) =>
  openLayer(
    close => {
      async function copy() {
        const isCopied = await setStringAsync(url).catch(() => false)
        Toast.show(isCopied ? '链接已复制，可粘贴发送给好友' : '复制失败，请重试')
        if (isCopied) close()
      }
      return (
        <View role="dialog" aria-label={title} style={styles.box}>
          {!!picture && <ImageView source={{uri: picture}} aria-label="卡片图片" style={styles.picture} />}
          <View style={styles.texts}>
            <Txt bold>{title}</Txt>
            <Txt size={12} color={colors.secondaryInfoColor} selectable>
              {url}
            </Txt>
            {isInner(url) && (
              <Txt size={12} color={colors.redColor}>
                {innerNotice}
              </Txt>
            )}
          </View>
          <View style={styles.buttons}>
            <PrimaryButton plain title="关闭" onPress={close} containerStyle={{flex: 1}} />
            <PrimaryButton title="复制链接" onPress={copy} containerStyle={{flex: 2}} />
          </View>
        </View>
      )
    },
    {edge: 'center'},
  )

const styles = StyleSheet.create({
  box: {
    width: 295,
    overflow: 'hidden',
    borderRadius: radius.radiusCard,
    backgroundColor: colors.primaryBackgroundColor,
  },
  /** As the messenger shows it. */
  picture: {width: '100%', aspectRatio: 5 / 4},
  texts: {gap: 6, padding: 16},
  buttons: {flexDirection: 'row', gap: 12, paddingHorizontal: 16, paddingBottom: 16},
})
