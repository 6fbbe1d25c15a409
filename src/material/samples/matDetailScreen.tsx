/*
 * Lays out a style's page from fixed values: a header, a square banner as wide as the screen and
 * the facts below it, the last two scrolling together. It takes no props and loads nothing, so it
 * looks the same wherever it is opened.
 */
import {ScrollView} from 'react-native'
import {Page} from '@/component/basics/page'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {BannerView} from '@/component/pictures/banner-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {images} from '@/resource/img'
import {StyleFacts} from '../styleFacts'

/**
 * Given to the edit button and to `onSync`, so using them changes nothing on this page.
 */
const nothing = () => {}

/** How a style's page looks, with sample values. Styles are shown by `MatEditScreen`. */
export const MatDetailScreen = () => (
  <Page>
    <NavigationHeader titleItem="款号明细" rightItem={<TextButton title="编辑" onPress={nothing} />} />
    <ScrollView>
      <BannerView dataSource={[images.placeholder]} containerStyle={{width: Screen.width, height: Screen.width}} />
      <StyleFacts
        code="A039485"
        name="雪纺条纹衬衫"
        onSync={nothing}
        tagged={[
          ['颜色', '白色/黑色/湖蓝/牛仔蓝'],
          ['尺码', 'S/M/L/XL'],
        ]}
        facts={[
          {title: '类别', value: '男装'},
          {title: '年份', value: '2022'},
          {title: '季节', value: '春秋'},
          {title: '执行标准', value: 'GB/T2662-1999'},
          {title: '加工价', value: '¥ 49', color: DefaultTheme.colors.priceColor},
          {title: '安全类别', value: 'A类'},
        ]}
      />
    </ScrollView>
  </Page>
)
