import {ScrollView, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DividerLineH} from '@/component/basics/divider-line'
import {Page} from '@/component/basics/page'
import {Tabs} from '@/component/basics/tabs'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {FilterButton} from '@/component/lists/filter-button'
import {ProductLine} from '@/component/pictures/product-line'
import {NavigationHeader} from '@/component/screens/navigation-header'

const {colors} = DefaultTheme

const states = ['全部', '未开始', '生产中', '已完成'].map((title, key) => ({key: String(key), item: {title}}))
const productionSteps = ['裁床', '面料采购', '生产下单', '入库']
/** How much of the way to the next step is done. */
const lines = [1, 0.5, 0]
const days = ['03-01', '03-03', '03-06', '03-20']

/** One way to show how far a plan is. Its cards are examples. */
export const ProductionProgressScreen = () => (
  <Page>
    <NavigationHeader titleItem="生产计划进度表" />
    <View style={styles.tabs}>
      <View style={{flex: 1}}>
        <Tabs items={states} />
      </View>
      <FilterButton onPress={() => {}} style={{height: 44, paddingHorizontal: 12}} />
    </View>
    <ScrollView contentContainerStyle={{paddingBottom: 12}}>
      {[1, 2, 3].map(place => (
        <Example key={place} />
      ))}
    </ScrollView>
  </Page>
)

const Example = () => (
  <Card style={{padding: 12, gap: 10}}>
    <View style={styles.line}>
      <Txt size={13} figures style={{flex: 1}}>
        订单编号：SC20230301001
      </Txt>
      <Tag text="生产中" tone="running" />
    </View>
    <ProductLine product={{code: 'A1001', name: '圆领卫衣'}}>
      <Txt size={12}>颜色：黑色、白色、灰色</Txt>
      <Txt size={12}>尺码：S、M、L</Txt>
      <Txt size={12} figures>
        生产进度：0件/2000件
      </Txt>
    </ProductLine>
    <View style={styles.line}>
      <Tag text="订单时间：2023-03-01" tone="off" />
      <Tag text="预计交付：2023-03-20" tone="off" />
    </View>
    <View style={styles.line}>
      {productionSteps.map((step, place) => (
        <View key={step} style={{flex: 1, alignItems: 'center', gap: 4}}>
          {place < productionSteps.length - 1 && (
            <View style={styles.track}>
              <View style={[styles.done, {width: `${100 * (lines[place] ?? 0)}%`}]} />
            </View>
          )}
          <View style={[styles.dot, place < 2 && {backgroundColor: colors.primaryThemeColor}]} />
          <Txt size={11}>{step}</Txt>
          <Txt size={11} figures color={colors.tertiaryInfoColor}>
            {days[place]}
          </Txt>
        </View>
      ))}
    </View>
    <DividerLineH />
    <Txt size={12} figures color={colors.secondaryInfoColor}>
      创建人：王小明　创建时间：2023-03-01 09:00
    </Txt>
  </Card>
)

const styles = StyleSheet.create({
  tabs: {flexDirection: 'row', alignItems: 'center', backgroundColor: colors.primaryBackgroundColor},
  line: {flexDirection: 'row', alignItems: 'center', gap: 8},
  dot: {width: r(10), height: r(10), borderRadius: 5, backgroundColor: colors.grayColor},
  // From the middle of one step to that of the next.
  track: {
    position: 'absolute',
    top: r(5) - 1,
    left: '50%',
    width: '100%',
    height: 2,
    backgroundColor: colors.grayColor,
  },
  done: {height: 2, backgroundColor: colors.primaryThemeColor},
})
