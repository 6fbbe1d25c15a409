import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Figures} from '@/component/basics/figures'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ListDays} from '@/component/lists/date-filter-view'
import {EmptyView, type Nothing} from '@/component/lists/empty-view'
import {NotUpdated} from '@/component/lists/not-updated'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {useAt} from '@/component/screens/screen'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useReading} from '@/component/screens/screen/useReading'
import {withLocalStore} from '@/core/inject'
import {wayTo} from '@/entries/wayTo'
import {nothingInDays} from '../reports/nothingInDays'
import {StatisticsOverviewStore} from './overviewStore'

const {colors} = DefaultTheme

/** The factory's own figures; each section leads to its report, on the same days. */
export const StatisticsOverviewView = withLocalStore(
  observer(() => {
    const {store, navigation} = useAt<StatisticsOverviewStore>()
    const read = useReading()
    const load = () => void read(store.load, {letsTouch: true})
    useEffect(load, [store])
    // Its sections say themselves that they are old.
    useFresh(store.load)
    const {rangeType, start, end} = store.days
    // Texts: what a screen is told outlives a reload of the page only as plain values.
    const quiet = nothingInDays({
      days: store.days,
      onWiden: load,
      noun: '单据',
      ever: {
        desc: '还没有单据',
        hint: '下单、外发和采购之后，这里会自动汇总',
        way: wayTo('processOrdering', navigation),
      },
    })
    const range = {dateIndex: rangeType, customDate: {start, end}}
    return (
      <>
        <ListDays days={store.days} onChoose={load} />
        <RefreshListView
          data={store.sections}
          refreshState={store.refreshState}
          onHeaderRefresh={load}
          footerNoMoreDataText=""
          keyExtractor={({key}) => key}
          contentContainerStyle={{paddingVertical: 8}}
          ListEmptyComponent={<EmptyView desc="暂无可用功能，请联系管理员开通" />}
          ListHeaderComponent={store.isQuiet ? <QuietDays {...quiet} /> : undefined}
          renderItem={({item: {key, title, content, screen, params, hasFailed}}) => (
            <Card>
              <Pressable
                role="button"
                onPress={() => navigation.push(screen, {...range, ...params})}
                style={({pressed}) => [styles.heading, pressed && {backgroundColor: colors.cardBackgroundColor}]}
              >
                <Txt size={15} bold>
                  {title}
                </Txt>
                <ChevronRight size={18} color={colors.tertiaryInfoColor} />
              </Pressable>
              <View style={styles.figures}>
                <Figures figures={content} among={store.sections.map(({content}) => content)} />
              </View>
              {hasFailed && <NotUpdated hasNone={!store.sums[key]} onRetry={load} />}
            </Card>
          )}
        />
      </>
    )
  }),
  StatisticsOverviewStore,
)

/** Above a page of zeros: why there are none. */
const QuietDays = ({desc, hint, way}: Nothing) => (
  <Card style={styles.quiet}>
    <View style={{flex: 1, gap: 4}}>
      <Txt bold>{desc}</Txt>
      {!!hint && (
        <Txt size={12} color={colors.secondaryInfoColor}>
          {hint}
        </Txt>
      )}
    </View>
    {way && <TextButton title={way.title} onPress={way.open} />}
  </Card>
)

const styles = StyleSheet.create({
  quiet: {flexDirection: 'row', alignItems: 'center', paddingLeft: r(12), paddingVertical: 8},
  heading: {
    height: 44,
    paddingHorizontal: r(12),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  figures: {paddingHorizontal: r(12), paddingBottom: 14},
})
