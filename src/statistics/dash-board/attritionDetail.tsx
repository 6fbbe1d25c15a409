/*
 * Shows, for one production plan, how much of each fabric every factory took, used and lost.
 * Pressing a plan opens a sheet whose view has the store fetch once; the store rewrites the
 * answer's rows for display, groups them by factory and keeps the product info beside them. The
 * totals in the head and the tables below both read these groups. Plan number and product come
 * from the pressed row and stand there at once, while the plan's time waits for the answer.
 */
import {observer} from 'mobx-react-lite'
import {useEffect} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {BillNoView} from '@/component/lists/bill-no-view'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import {useReading} from '@/component/screens/screen/useReading'
import {type AnswerOf, StatisticApi} from '@/core/api'
import {DateUtils} from '@/core/date'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import type {PathIn} from '@/core/fieldPath'
import {localizeKey, type TextKey} from '@/core/i18n'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {inUnits, sumsOf} from '@/core/material/byUnit'
import {numberUtil} from '@/core/numberUtil'
import {store} from '@/core/store'
import type {ChartRow} from '../charts/axis'
import {withUnit} from '../reports/reportStore'
import {ProductInfoView, picturesOf} from './productInfoView'
import {DetailHead, openDetail} from './sheet'

type Answer = AnswerOf<StatisticApi['fabricTakenDosageAttritionForPlan']>
/**
 * As in the answer, but the difference may also be text, because '-' stands in for a missing
 * figure.
 */
type Fabric = Omit<Answer['results'][number], 'diffNum'> & {
  imageUrl: ImageUrlItem[]
  attrition: number | string
  diffNum: number | string
  code?: string | null
  name?: string
}
type Group = {processVuzavadId?: number; processVuzavadName?: string; data: Fabric[]}

/**
 * A missing id, and 0 as well, counts as infinite and so sorts behind the real factories.
 */
const idOf = ({processVuzavadId}: Group) => Number(processVuzavadId) || Number.POSITIVE_INFINITY

/** Factories in the order of their ids, and last what no factory has taken. */
function byFactory(rows: Fabric[]): Group[] {
  // Keyed by the id as text, so rows without an id meet under 'undefined' and form one group. Rows
  // with the ids 7, none, 3 and 7 give three groups, shown as 3, 7 with two rows, and none. Within
  // a group the rows keep the order of the answer.
  const groups = new Map<string, Group>()
  for (const row of rows) {
    const {processVuzavadId, processVuzavadName} = row
    const group: Group = groups.get(String(processVuzavadId)) ?? {processVuzavadId, processVuzavadName, data: []}
    group.data.push(row)
    groups.set(String(processVuzavadId), group)
  }
  // Equal ids are caught first, since infinity minus infinity is NaN and no valid result for a
  // comparison.
  return [...groups.values()].sort((a, b) => (idOf(a) === idOf(b) ? 0 : idOf(a) - idOf(b)))
}

/** The fabrics of one plan: what each factory took, used and lost. */
@store
export class AttritionDetailStore {
  /**
   * Undefined until the first answer, so readers have to allow for that.
   */
  productInfo?: Answer['simpleProductInfo'] & {producePlanTime: string} = undefined
  sourceData: Group[] = []

  constructor(private statisticApi: StatisticApi) {}

  /**
   * The date parameters are spread last and would win over a plan id or wrapper of the same name.
   */
  async fetchData({producePlanId}: ChartRow, dateParams: object) {
    const {data} = await this.statisticApi.fabricTakenDosageAttritionForPlan({
      producePlanId,
      wrapper: true,
      ...dateParams,
    })
    // An answer without data leaves what is shown as it is.
    if (data) this.show(data)
  }
  private show({results = [], simpleProductInfo, producePlanTime}: Answer) {
    // A rate of 0 is a real figure and is shown as a percentage; '-' is kept for a rate that is
    // undefined. For the difference, null gives '-' too.
    const rows = results.map(
      (row): Fabric => ({
        ...row,
        imageUrl: picturesOf(row, 'fabricImgIds'),
        attrition: row.diffRate === undefined ? '-' : numberUtil.toPercent(row.diffRate),
        diffNum: row.diffNum ?? '-',
        code: row.fabricCode,
        name: withUnit(row.fabricName, row.unitName),
      }),
    )
    this.sourceData = byFactory(rows)
    this.productInfo = {...simpleProductInfo, producePlanTime}
  }

  /**
   * The chosen field is copied to `num` on a fresh row, so one routine can sum either quantity,
   * with the unit's name as the key of each sum. The stored rows are not changed.
   */
  private total(field: 'takenNum' | 'dosageNum') {
    const rows = this.sourceData.flatMap(({data}) => data.map(row => ({...row, num: row[field]})))
    return inUnits(sumsOf(rows, ({unitName}) => unitName))
  }
  get totalTakenNum() {
    return this.total('takenNum')
  }
  get totalUseNum() {
    return this.total('dosageNum')
  }
  get header(): DataTableColumn<Fabric>[] {
    const number = (title: TextKey, key: PathIn<Fabric>, width: number): DataTableColumn<Fabric> => ({
      title: localizeKey(title),
      key,
      width,
      textStyle: {textAlign: 'center'},
    })
    // Mind the names: the column titled attrition shows `diffNum`, the quantity, while the field
    // `attrition` holds the percentage and stands under attritionRate.
    return [
      {title: localizeKey('fabric'), key: 'imageUrl', width: 87, marginLeft: 16, type: 'product'},
      number('takenNum', 'takenNum', 56),
      number('useNum', 'dosageNum', 56),
      number('attrition', 'diffNum', 40),
      number('attritionRate', 'attrition', 60),
    ]
  }
}

/**
 * The row pressed in the list, which must carry the plan's id, and the days as the request expects
 * them.
 */
type Props = {producePlanItem: ChartRow; dateParams: object}

const AttritionDetailView = withLocalStore(
  observer(({producePlanItem, dateParams}: Props) => {
    const store = useLocalStore<AttritionDetailStore>()
    const read = useReading()
    // Tied to the store alone: plan and days are those the sheet was opened with, and other ones
    // handed to a mounted view would not be fetched.
    useEffect(() => {
      read(() => store.fetchData(producePlanItem, dateParams), {letsTouch: true})
    }, [store])
    const {producePlanNo, matProductName, matProductCode} = producePlanItem
    const planTime = store.productInfo?.producePlanTime
    return (
      <>
        <View style={styles.plan}>
          <BillNoView billNo={producePlanNo} hideTitle hideCopy containerViewStyle={{alignSelf: 'center'}} />
          <Txt size={12} figures color={DefaultTheme.colors.secondaryInfoColor}>
            {planTime && DateUtils.stringFromDate(planTime)}
          </Txt>
        </View>
        <DetailHead
          label={`${localizeKey('takenNum')}/${localizeKey('useNum')}：`}
          sums={[store.totalTakenNum, store.totalUseNum]}
        >
          <ProductInfoView
            codeStyle={{fontWeight: 'normal'}}
            productInfo={{
              imageUrl: picturesOf(producePlanItem, 'matProductImgIds'),
              productCode: matProductName,
              productName: matProductCode,
            }}
          />
        </DetailHead>
        <ScrollView>
          {store.sourceData.map(({processVuzavadId, processVuzavadName, data}) => (
            <View key={String(processVuzavadId)}>
              <Txt size={15} bold style={styles.factory}>
                {processVuzavadName}
              </Txt>
              <DataTableView
                item={{header: store.header, addtionValue: data}}
                headerStyle={{height: 36}}
                rowStyle={{height: 50}}
              />
            </View>
          ))}
        </ScrollView>
      </>
    )
  }),
  AttritionDetailStore,
)

export const showAttrition = (props: Props) =>
  openDetail(localizeKey('attritionDetail'), <AttritionDetailView {...props} />)

/**
 * The factory's line height equals its height, which centres the name vertically.
 */
const styles = StyleSheet.create({
  plan: {
    height: 44,
    paddingRight: 12,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
  },
  factory: {height: 44, lineHeight: 44, paddingHorizontal: 12},
})
