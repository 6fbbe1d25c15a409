import RefreshCw from 'lucide-react-native/icons/refresh-cw'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Page} from '@/component/basics/page'
import {Press} from '@/component/basics/press'
import {Tag} from '@/component/basics/tag'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {BannerView} from '@/component/pictures/banner-view'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {images} from '@/resource/img'

const {colors} = DefaultTheme
const nothing = () => {}

const tagged = [
  ['颜色', '白色/黑色/湖蓝/牛仔蓝'],
  ['尺码', 'S/M/L/XL'],
] as const

type Pair = [label: string, value: string, color?: string]
const facts: [Pair, Pair][] = [
  [
    ['类别', '男装'],
    ['年份', '2022'],
  ],
  [
    ['季节', '春秋'],
    ['执行标准', 'GB/T2662-1999'],
  ],
  [
    ['加工价', '¥ 49', colors.priceColor],
    ['安全类别', 'A类'],
  ],
]

const Fact = ({fact: [label, value, color]}: {fact: Pair}) => (
  <Txt size={13} color={colors.secondaryInfoColor} style={{flex: 1}}>
    {label}
    <Txt size={13} figures color={color ?? colors.primaryInfoColor}>{`  ${value}`}</Txt>
  </Txt>
)

/** How a style's page looks, with sample values. Styles are shown by `MatEditScreen`. */
export const MatDetailScreen = () => (
  <Page>
    <NavigationHeader titleItem="款号明细" rightItem={<TextButton title="编辑" onPress={nothing} />} />
    <ScrollView>
      <BannerView dataSource={[images.placeholder]} containerStyle={{width: Screen.width, height: Screen.width}} />
      <View style={styles.facts}>
        <View style={styles.line}>
          <View style={{flex: 1}}>
            <Txt size={15} bold>
              A039485
            </Txt>
            <Txt color={colors.secondaryInfoColor}>雪纺条纹衬衫</Txt>
          </View>
          <Press onPress={nothing} style={styles.sync}>
            <RefreshCw size={14} color={colors.primaryThemeColor} />
            <Txt size={13} color={colors.primaryThemeColor}>
              同步禾帆
            </Txt>
          </Press>
        </View>
        {tagged.map(([tag, text]) => (
          <View key={tag} style={styles.line}>
            <Tag text={tag} tone="running" />
            <Txt size={13}>{text}</Txt>
          </View>
        ))}
        <View style={styles.dashes} />
        {facts.map(([left, right]) => (
          <View key={left[0]} style={styles.line}>
            <Fact fact={left} />
            <Fact fact={right} />
          </View>
        ))}
      </View>
    </ScrollView>
  </Page>
)

const styles = StyleSheet.create({
  facts: {gap: 10, padding: 12, backgroundColor: colors.primaryBackgroundColor},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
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
})
