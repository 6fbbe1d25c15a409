import {observer} from 'mobx-react-lite'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {RowTitle} from '@/component/forms/form-edit-cell/rowTitle'
import {hasMouse} from '@/platform/mouse'
import type {ProductionPlanTransmitStore} from './transmitSheet'

const {chosen, colors, radius} = DefaultTheme

/** Who has the process, and how much of it he still owes. */
export type Holder = {
  processingVuzavadId: number
  processingVuzavadName: string
  processorTypeId: number
  outSum: number
  receiveSum: number
  diffNum: number
}
export const inhouse = 1

/** From whom work is taken. */
export const Holders = observer(({store}: {store: ProductionPlanTransmitStore}) => (
  <View style={styles.holders}>
    <RowTitle title="被转交加工厂/工人(单选)" isRequired />
    <ScrollView horizontal showsHorizontalScrollIndicator={hasMouse} contentContainerStyle={{gap: 8}}>
      {store.factorys.map(holder => {
        const {processingVuzavadId, processingVuzavadName, processorTypeId, outSum, receiveSum, diffNum} = holder
        const isChosen = store.source?.processingVuzavadId === processingVuzavadId
        return (
          <Press
            key={`${processorTypeId}_${processingVuzavadId}`}
            label={processingVuzavadName}
            aria-selected={isChosen}
            onPress={() => isChosen || busy(() => store.chooseSource(holder))}
            style={[styles.holder, isChosen && {borderColor: chosen.text, backgroundColor: chosen.tint}]}
          >
            <Txt bold>
              {processingVuzavadName}
              {processorTypeId === inhouse ? ' · 工人' : ''}
            </Txt>
            <Txt size={12} figures color={colors.secondaryInfoColor}>
              {`外发${outSum}/接收${receiveSum}/待入${diffNum}`}
            </Txt>
          </Press>
        )
      })}
    </ScrollView>
  </View>
))

const styles = StyleSheet.create({
  holders: {paddingHorizontal: r(12), paddingVertical: 12, gap: 8},
  holder: {
    padding: 10,
    gap: 2,
    borderWidth: 1,
    borderColor: colors.borderColor,
    borderRadius: radius.radiusXs,
    minWidth: r(120),
  },
})
