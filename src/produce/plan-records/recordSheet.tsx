import {observer} from 'mobx-react-lite'
import {ScrollView, StyleSheet, View} from 'react-native'
import {Tag} from '@/component/basics/tag'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import {busy, ifSure} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {NotUpdated} from '@/component/lists/not-updated'
import {byCell, QuantityGrid} from '@/component/quantities/quantity-grid'
import {QuantityTables} from '@/component/screens/detail-screen/quantityTables'
import {editSheet} from '@/component/screens/edit-sheet'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useLoading} from '@/component/screens/screen/useLoading'
import {DateUtils} from '@/core/date'
import {useGlobalData, useLocalStore, withLocalStore} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {PrintStore} from '@/print/printStore'
import {hasPrinter} from '../plan-item/actions'
import {washLabelQuestion} from '../plan-operations/washLabels'
import {type PlannedStyle, ProduceRecordEditStore, ProduceRecordStore, type RecordRow} from './recordStores'

const {colors} = DefaultTheme
const {replenish} = permissionMap.homePage.produce
const {productorder} = permissionMap.workbench.order

type Props = {record: RecordRow; planned: PlannedStyle; close: () => void}

const titleOf = ({createdDate}: RecordRow) => `${DateUtils.shortDay(createdDate)}下单记录`

/** Several may have been entered on one day, for the same client. */
const nameOf = ({recordSeq, totalNum, qzCaption}: RecordRow, {about}: PlannedStyle) =>
  [`序号${recordSeq}`, qzCaption?.clientId, `${totalNum}件`, about].filter(Boolean).join(' · ')

/** Shows what was ordered at once, to change it, to make it void, or to print its wash labels. */
export const showRecord = (record: RecordRow, planned: PlannedStyle) =>
  openLayer(close => <ProduceRecordView record={record} planned={planned} close={close} />)

const changeRecord = editSheet<ProduceRecordEditStore, unknown, {record: RecordRow; planned: PlannedStyle}>(
  ProduceRecordEditStore,
  {
    title: ({params}) => titleOf(params.record),
    setUp: ({store, params}) => store.setPlanned(params.planned),
    above: ({store, params}) => (
      <View style={styles.grid}>
        <Client record={params.record} />
        <QuantityGrid quantities={store.quantities} />
      </View>
    ),
  },
)

const Client = ({record: {clientId, qzCaption}}: {record: RecordRow}) =>
  clientId ? (
    <Txt size={15} bold style={{paddingBottom: 12}}>
      {qzCaption?.clientId}
    </Txt>
  ) : null

const ProduceRecordView = withLocalStore<Props>(
  observer(({record, planned, close}: Props) => {
    const store = useLocalStore<ProduceRecordStore>()
    const {failure} = useLoading(() => store.open(record.id))
    useFresh(store.refresh)
    const may = ({id}: {id: string}) => useGlobalData(PermissionSvc).hasPermission(id)

    // Somebody else may have made it void, or finished the plan, since the list was loaded.
    const now: RecordRow = store.record ?? record
    const isVoid = isVoided(now)

    const title = titleOf(record)
    async function invalidate() {
      if (await ifSure('确认作废吗', store.invalid, {about: nameOf(now, planned)})) close()
    }
    async function print() {
      const {PCConfig} = useGlobalData(PrintStore)
      if (!(await hasPrinter(!!PCConfig, appNavigation))) return
      const question = await busy(() => washLabelQuestion(planned.styleId))
      if (!question || !(await alertConfirm(question.value, undefined, undefined, {about: nameOf(now, planned)})))
        return
      await busy(() => store.printBarCode(PCConfig?.id))
    }
    const edit = () => changeRecord({id: record.id, about: planned.about, record, planned})

    return (
      <View role="dialog" aria-label={title} style={styles.sheet}>
        <SheetHeader
          title={title}
          about={planned.about}
          onClose={close}
          leftItem={
            // Before it has come there is nothing yet to be made void or printed.
            store.record && (
              <>
                {!isVoid && (may(replenish) || may(productorder.invaild)) && (
                  <TextButton title="作废" color={colors.redColor} onPress={invalidate} />
                )}
                <TextButton title="水洗唛" onPress={print} />
              </>
            )
          }
          righItem={now.editable === 1 && may(replenish) && <TextButton title="编辑" onPress={edit} />}
        />
        {store.isOutdated && <NotUpdated isAbove onRetry={store.refresh} />}
        {store.record ? (
          <ScrollView contentContainerStyle={{paddingVertical: 12}}>
            <View style={styles.line}>
              <View style={{flex: 1}}>
                <Client record={record} />
              </View>
              {isVoid && <Tag text="已作废" tone="off" />}
            </View>
            <QuantityTables tables={[{sum: store.record.totalNum, style: planned.style, cells: byCell(store.lines)}]} />
            <Txt color={colors.secondaryInfoColor} style={{paddingHorizontal: r(12)}}>
              备注: {store.record.remark}
            </Txt>
          </ScrollView>
        ) : (
          failure
        )}
      </View>
    )
  }),
  ProduceRecordStore,
)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.7},
  line: {flexDirection: 'row', alignItems: 'flex-start', paddingHorizontal: r(12)},
  grid: {padding: r(12), backgroundColor: colors.primaryBackgroundColor},
})
