/*
 * Builds the sheet in which goods of one process are taken back, with ProcessReceiveStore as the
 * place of its state. The setup gives the parameters to the store; choosing a holder loads what he
 * still has, and the grid and the sums are drawn from that. After saving, the next step is worked
 * out from the quantities and the user's rights, and the caller gets it with the bill's id and the
 * goods. Printing is offered where no next step follows.
 */
import {observer} from 'mobx-react-lite'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Press} from '@/component/basics/press'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {RowTitle} from '@/component/forms/form-edit-cell/rowTitle'
import {Filled, QualityGrid, QualityTotals} from '@/component/quantities/quantity-grid'
import {ifWanted} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import {questionAbout} from '@/core/doubts'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {ProcessorType} from '@/partner'
import {hasMouse} from '@/platform/mouse'
import {printConfigId, printReceiveBill} from '../printing'
import {type Holder, ProcessReceiveStore} from './receiveStore'
import type {WorkParams, WorkSaved} from './work'

const {colors, chosen, radius} = DefaultTheme

/**
 * Pressing the holder who is chosen already does nothing, so the quantities filled in for him
 * stay.
 */
async function choose(store: ProcessReceiveStore, holder: Holder) {
  if (holder.processingVuzavadId === store.holder?.processingVuzavadId) return
  // Asked before loading, because chooseHolder puts a new proposal over the quantities. Untouched
  // ones are replaced without a question.
  if (store.qualities.hasChanged && !(await alertConfirm('已填写的数量将被清空，确认切换吗?'))) return
  await busy(() => store.chooseHolder(holder))
}

/** Who has work of this process; one of them brings it back. */
const Holders = observer(({store}: {store: ProcessReceiveStore}) => {
  // A saved bill keeps its holder. Its store has no list of holders either, so the hint that
  // nothing was sent out would show.
  if (!store.isNew) return null
  return (
    <Card style={{paddingVertical: 12, gap: 8}}>
      <View style={{paddingHorizontal: r(12)}}>
        <RowTitle title="加工厂/工人(单选)" isRequired />
      </View>
      {!store.factorys.length && (
        <Txt color={colors.tertiaryInfoColor} style={{paddingHorizontal: r(12)}}>
          这道工序还没有外发，请先外发
        </Txt>
      )}
      <ScrollView horizontal showsHorizontalScrollIndicator={hasMouse} contentContainerStyle={styles.holders}>
        {store.factorys.map(holder => (
          <HolderChip
            key={holder.processingVuzavadId}
            holder={holder}
            isChosen={holder.processingVuzavadId === store.holder?.processingVuzavadId}
            onPress={() => choose(store, holder)}
          />
        ))}
      </ScrollView>
    </Card>
  )
})

type ChipProps = {holder: Holder; isChosen: boolean; onPress: () => void}

/**
 * Missing sums are shown as 0. Number() lets the type match even where it arrives as a string.
 */
const HolderChip = ({holder, isChosen, onPress}: ChipProps) => (
  <Press
    role="radio"
    aria-checked={isChosen}
    onPress={onPress}
    style={[styles.holder, isChosen && {backgroundColor: chosen.tint, borderColor: chosen.text}]}
  >
    <View style={{flexDirection: 'row', alignItems: 'center', gap: 6}}>
      <Txt bold style={{flexShrink: 1}}>
        {holder.processingVuzavadName}
      </Txt>
      {Number(holder.processorTypeId) === ProcessorType.worker && <Tag text="工人" tone="running" />}
    </View>
    <Txt size={12} figures color={colors.secondaryInfoColor}>
      {`外发${holder.outSum ?? 0}/接收${holder.receiveSum ?? 0}/待入${holder.diffNum ?? 0}`}
    </Txt>
  </Press>
)

/**
 * Stays away until a holder is chosen and his goods are loaded. Prices that differ are told above
 * the grid, since they ask for separate bills.
 */
const Grid = observer(({store}: {store: ProcessReceiveStore}) =>
  store.awaited ? (
    <Card style={{paddingHorizontal: r(12), paddingBottom: 12}}>
      {!!store.differentPrices && (
        <Txt size={13} color={colors.redColor} style={{paddingTop: 12}}>
          {`外发时约定的单价不同，请按单价分开接收：\n${store.differentPrices}`}
        </Txt>
      )}
      <QualityGrid qualities={store.qualities} title="接收数量" clear="全部清空" />
    </Card>
  ) : null,
)

/**
 * Good, defective and scrapped pieces count together against what is awaited: 6, 1 and 1 make 8.
 */
const Sums = observer(({store: {qualities}}: {store: ProcessReceiveStore}) => {
  const {qualified, defective, scraps, awaited} = qualities
  return (
    <>
      <QualityTotals qualities={qualities} />
      <Filled title="待入" awaited={awaited} filled={[qualified, defective, scraps]} />
    </>
  )
})

/** What is done is stocked in after the last process; else what is good goes on to the next one. */
function nextStep({qualities}: ProcessReceiveStore, {isLastItem, nextProcessId}: WorkParams): WorkSaved['next'] {
  const may = ({id}: {id: string}) => useGlobalData(PermissionSvc).hasPermission(id)
  // The last process ends here: without the right there is no next step, and sending on is not
  // considered.
  if (isLastItem) return may(permissionMap.homePage.produce.purin) ? 'stockIn' : undefined
  // With 0 good pieces and 3 defective ones there is nothing to send on, so no next step results.
  const canSend = qualities.qualified.total > 0 && nextProcessId
  return canSend && may(permissionMap.workbench.process.processOutSource.add) ? 'send' : undefined
}

export const receive = editSheet<ProcessReceiveStore, WorkSaved, WorkParams>(ProcessReceiveStore, {
  title: '接收单',
  maskClosable: false,
  setUp: ({store, params}) => store.setWork(params),
  above: ({store}) => <Holders store={store} />,
  below: ({store}) => <Grid store={store} />,
  sums: ({store}) => <Sums store={store} />,
  question: ({store}) => questionAbout(store.doubts, '确认接收吗？'),
  save: '确认接收',
  saved: '操作成功!',
  // The next step and the goods are read from the store, so the quantities must still be there as
  // they were saved.
  result: ({data}, {store, params}) => ({
    id: data.id,
    next: nextStep(store, params),
    received: store.received,
  }),
  // Asks nextStep again, so that the print question doesn't get in the way of stocking in or
  // sending on.
  async after({data}, {store, params}) {
    if (nextStep(store, params) || !printConfigId()) return
    await ifWanted('是否打印接收单?', () => printReceiveBill(data.id))
  },
})

const styles = StyleSheet.create({
  holders: {gap: 8, paddingHorizontal: r(12)},
  holder: {
    maxWidth: r(240),
    gap: 4,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderWidth: 1,
    borderColor: colors.divideLineColor,
    borderRadius: radius.radiusSm,
  },
})
