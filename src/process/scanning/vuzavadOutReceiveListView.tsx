import Check from 'lucide-react-native/icons/check'
import {observer} from 'mobx-react-lite'
import {Pressable, ScrollView, StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {EmptyView} from '@/component/lists/empty-view'
import {useLoading} from '@/component/screens/screen/useLoading'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {VuzavadOutReceiveListStore} from './chooseStepStore'

const {colors, chosen} = DefaultTheme

type Props = {
  producePlanId: string
  processId: string
  /** Is marked. */
  vuzavadId?: string
  onSelectItem: (item: {id: number; name: string}) => void
}

/** Whoever has a process of a plan, with what he was given and has brought back. */
export const VuzavadOutReceiveListView = withLocalStore(
  observer(({producePlanId, processId, vuzavadId, onSelectItem}: Props) => {
    const store = useLocalStore<VuzavadOutReceiveListStore>()
    const {failure, isLoading} = useLoading(() => store.fetchData(producePlanId, processId))
    if (failure) return failure
    if (!isLoading && !store.source.length) return <EmptyView desc="这道工序还没有外发，请先外发" />
    return (
      <ScrollView style={{flex: 1}}>
        {store.source.map(row => {
          const {processingVuzavadId: id, processingVuzavadName: name = '', outSum, receiveSum, diffNum} = row
          return (
            <View key={id}>
              <Pressable
                role="button"
                onPress={() => onSelectItem({id, name})}
                style={({pressed}) => [styles.row, pressed && {backgroundColor: colors.cardBackgroundColor}]}
              >
                <View style={{flex: 1}}>
                  <Txt size={15} bold>
                    {name}
                  </Txt>
                  <Txt size={13} figures color={colors.secondaryInfoColor}>
                    {`外发${outSum ?? 0}/接收${receiveSum ?? 0}/待入${diffNum ?? 0}`}
                  </Txt>
                </View>
                {String(id) === vuzavadId && <Check size={18} color={chosen.text} />}
              </Pressable>
              <DividerLineH style={{marginLeft: r(16)}} />
            </View>
          )
        })}
      </ScrollView>
    )
  }),
  VuzavadOutReceiveListStore,
)

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 8,
    paddingHorizontal: r(16),
  },
})
