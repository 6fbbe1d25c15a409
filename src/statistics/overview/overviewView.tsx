import dayjs from 'dayjs'
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Figures} from '@/component/basics/figures'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {DateFilterView} from '@/component/lists/date-filter-view'
import {RefreshListView} from '@/component/lists/refresh-list-view'
import {useAt} from '@/component/screens/screen'
import {withLocalStore} from '@/core/inject'
import {NotUpdated} from '../reports/notUpdated'
import {StatisticsOverviewStore} from './overviewStore'

const {colors} = DefaultTheme

/** The factory's own figures; each section leads to its report, on the same days. */
export const StatisticsOverviewView = withLocalStore(
  observer(() => {
    const {store, navigation} = useAt<StatisticsOverviewStore>()
    const load = () => void busy(store.load)
    useEffect(load, [store])
    const range = {
      dateIndex: store.dateIndex,
      customDate: {start: dayjs(store.start).toDate(), end: dayjs(store.end).toDate()},
    }
    return (
      <>
        <DateFilterView
          onSelectDate={(start, end, rangeType) => {
            store.setDays(start, end, rangeType)
            load()
          }}
        />
        <RefreshListView
          data={store.sections}
          refreshState={store.refreshState}
          onHeaderRefresh={load}
          footerNoMoreDataText=""
          keyExtractor={({key}) => key}
          contentContainerStyle={{paddingVertical: 8}}
          renderItem={({item: {title, content, screen, params, hasFailed}}) => (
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
                <Figures figures={content} />
              </View>
              {hasFailed && <NotUpdated onRetry={load} />}
            </Card>
          )}
        />
      </>
    )
  }),
  StatisticsOverviewStore,
)

const styles = StyleSheet.create({
  heading: {
    height: 44,
    paddingHorizontal: r(12),
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  figures: {paddingHorizontal: r(12), paddingBottom: 14},
})
