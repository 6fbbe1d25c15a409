/*
 * Lists repair bills under two tabs, one for each direction. The chosen tab lives in the store and
 * settles everything else: the noun, which bills are requested, whether one may be added, and the
 * type handed on to the detail and add screens. Both of those need it, as it selects the calls
 * they make.
 */
import {View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import type {BillRowConfig} from '@/component/lists/bill-list-item-view'
import {ChoiceTabs} from '@/component/lists/choice-tabs'
import {CodedPicture} from '@/component/pictures/coded-picture'
import {billListScreen} from '@/component/screens/bill-list'
import {DocSvc} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import {permissionMap} from '@/core/permissionMap'
import {PermissionSvc} from '@/core/permissionSvc'
import {repairTabs} from './kinds'
import {DefectiveRepairListStore, type RepairBill} from './listStore'

const {statistics} = permissionMap.workbench.inv.repair
/**
 * A bill of 8 lines shows five pictures, and the fifth is given 3 as the number to follow. With
 * fewer than five lines no picture is given such a number.
 */
const mostPictures = 5

/** A picture for each line; the last one says how many more follow. */
const Styles = ({details = []}: RepairBill) => (
  <View style={{flexDirection: 'row', gap: 4, marginTop: 8}}>
    {details.slice(0, mostPictures).map((line, place) => (
      <CodedPicture
        key={line.id}
        code={line.matCode}
        imageUrls={useGlobalData(DocSvc).picturesIn(line, 'matImgIds')}
        more={place === mostPictures - 1 ? details.length - mostPictures : undefined}
      />
    ))}
  </View>
)

/**
 * The title beside the repairer is read from the bill itself, so that it can differ from card to
 * card with the type of repairer.
 */
const cardOf = (bill: RepairBill): BillRowConfig<RepairBill>[] => [
  {type: 'billno', title: '批次', key: 'billNo'},
  {type: 'normal', title: bill.qzCaption?.repairerTypeId, key: 'qzCaption.repairerId'},
  {type: 'normal', title: '仓库', key: 'qzCaption.invId'},
  {type: 'boldValue', title: '数量', key: 'totalNum'},
  {type: 'custome', children: <Styles {...bill} />},
  {
    type: 'bottom',
    seperate: true,
    title: [{title: '操作人'}, {title: '操作时间', dateFormat: 'YYYY-MM-DD HH:mm'}],
    key: ['qzCaption.staffId', 'billTime'],
  },
]

export const DefectiveRepairListScreen = billListScreen(DefectiveRepairListStore, {
  noun: ({store}) => `${store.kind.name}单`,
  title: ({store, reload}) => (
    <ChoiceTabs
      isTitle
      tabs={repairTabs}
      chosen={store.repairInType}
      onChoose={type => {
        // The type has to change before the reload, because the request is chosen by it; the other
        // way round the former tab's bills would be asked for again.
        store.setType(type)
        reload()
      }}
    />
  ),
  hasNoHome: true,
  // Without the right this is `false`, for which React draws nothing.
  right: ({navigation}) =>
    useGlobalData(PermissionSvc).hasPermission(statistics.id) && (
      <TextButton title="统计" onPress={() => navigation.push('DefectiveRepairStatisticScreen')} />
    ),
  placeholder: '请输入',
  card: cardOf,
  screen: () => 'DefectiveRepairDetailScreen',
  // The type of the open tab goes along, since the detail screen picks its reading call by it.
  params: (_bill, {store}) => ({repairType: store.repairInType}),
  add: ({store, navigation, reload}) =>
    store.canAdd
      ? {
          title: `新增${store.kind.name}`,
          // The new bill takes the direction of the open tab, and the list is given along as
          // `completionHandler` to be loaded again.
          open: () =>
            navigation.push('AddDefectiveRepairScreen', {
              repairType: store.repairInType,
              completionHandler: reload,
            }),
        }
      : undefined,
})
