import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronUp from 'lucide-react-native/icons/chevron-up'
import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy, ifSure} from '@/component/dialogs/busy'
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {SwipeRow} from '@/component/lists/swipe-row'
import {byCell, QuantityTable} from '@/component/quantities/quantity-grid'
import {type DetailAt, detailScreen} from '@/component/screens/detail-screen'
import {DateUtils} from '@/core/date'
import {productOf} from '../bills/styleOf'
import {stateTones} from '../tones'
import {type PurInRecord, WattingForPurInDetailStore} from './detailStore'

const {colors} = DefaultTheme

type At = DetailAt<WattingForPurInDetailStore>

const invalidate = (store: At['store'], record: PurInRecord) =>
  ifSure('确认作废吗?', sure => store.invalidatePurinBill(record, sure), {
    about: `${store.record?.billNo} · ${nameOf(store, record)}件`,
  })

/** When it came, and how much. */
const nameOf = ({kind}: WattingForPurInDetailStore, {createdDate, totalNum}: PurInRecord) =>
  [DateUtils.shortDay(createdDate), kind.word, totalNum].join(' ')

const RecordRow = observer(({at, record}: {at: At; record: PurInRecord}) => {
  const {store} = at
  const isVoid = isVoided(record)
  const canVoid = store.canInvaild && Number(record.flag) === 1
  const Arrow = record.isOpen ? ChevronUp : ChevronDown
  return (
    <SwipeRow
      rightItems={canVoid ? [{text: '作废', type: 'delete', onPress: () => invalidate(store, record)}] : []}
      contentViewStyle={isVoid && {opacity: 0.5}}
    >
      <Pressable
        role="button"
        aria-expanded={record.isOpen}
        onPress={() => busy(() => store.toggle(record), {quiet: !!record.cells})}
        style={({pressed}) => [styles.record, pressed && {backgroundColor: colors.cardBackgroundColor}]}
      >
        <Txt figures>
          {DateUtils.shortDay(record.createdDate)} {store.kind.word}{' '}
          <Txt bold figures>
            {record.totalNum}
          </Txt>
        </Txt>
        {isVoid && <Tag text="已作废" tone="off" />}
        <View style={{flex: 1}} />
        <Txt size={13} color={colors.secondaryInfoColor}>
          {record.isOpen ? '收起' : '展开'}
        </Txt>
        <Arrow size={16} color={colors.tertiaryInfoColor} />
      </Pressable>
      {record.isOpen && record.cells && (
        <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
          <QuantityTable style={store.matProductInfo} cells={record.cells} />
        </View>
      )}
    </SwipeRow>
  )
})

const Records = observer(({at}: {at: At}) =>
  at.store.purInList.length ? (
    at.store.purInList.map(record => <RecordRow key={record.id} at={at} record={record} />)
  ) : (
    <Txt color={colors.tertiaryInfoColor} style={{paddingHorizontal: r(12)}}>
      暂无数据
    </Txt>
  ),
)

const add = ({store: {id, billType}, navigation, reload}: At) =>
  navigation.push('WattingForPurInEditScreen', {billType, id, completionHandler: reload})

export const WattingForPurInDetailScreen = detailScreen(WattingForPurInDetailStore, {
  title: ({store}) => store.kind.title,
  setUp: ({store, params}) => store.setType(params.billType),
  state({store: {record}}) {
    if (Number(record?.flag) < 1) return '已作废'
    const {receiptFlag} = record?.qzCaption ?? {}
    return receiptFlag && {text: receiptFlag, tone: stateTones[Number(record?.receiptFlag)] ?? 'off'}
  },
  figures: ({store: {kind, record}}) => [
    {title: kind.ordered, value: record?.totalNum ?? 0, unit: '件'},
    {title: kind.done, value: record?.[kind.doneField] ?? 0, unit: '件', isRed: true},
  ],
  facts: ({store: {kind, record}}) => [
    {type: 'billno', title: kind.billNo, key: 'billNo'},
    {
      type: 'normal',
      title: '交货时间',
      key: 'exceptDeliveryDate',
      dateFormat: 'YYYY-MM-DD',
      hidden: !(record && 'exceptDeliveryDate' in record),
    },
  ],
  product: ({store}) => productOf(store.matProductInfo),
  tables: ({store: {kind, matProductInfo, lines}}) => [
    {title: `${kind.word}数量`, style: matProductInfo, cells: byCell(lines), done: byCell(lines, kind.doneField)},
  ],
  cards: at => [{title: `${at.store.kind.word}记录`, body: <Records at={at} />}],
  foot: at =>
    at.store.canAdd && (
      <PrimaryButton title={`新增${at.store.kind.word}记录`} onPress={() => add(at)} containerStyle={{flex: 1}} />
    ),
})

const styles = StyleSheet.create({
  record: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 6,
    paddingHorizontal: r(12),
    backgroundColor: colors.primaryBackgroundColor,
  },
})
