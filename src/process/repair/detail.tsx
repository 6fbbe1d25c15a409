/*
 * Shows one saved repair bill, with its total, its facts and a card for each style. The route says
 * which direction the bill has, and `setUp` gives that to the store, whose `kind` then supplies
 * both the wording and the call that reads the record. The type therefore has to be set before the
 * reading starts. Once the lines are there, `details` groups them by style and each group is drawn
 * by `Goods`.
 */
import {View} from 'react-native'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {ProductLine} from '@/component/pictures/product-line'
import {DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {type Answered, type AnswerOf, RepairApi} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {RepairType} from '@/core/enums'
import {grouped} from '@/core/grouped'
import {useGlobalData} from '@/core/inject'
import {store} from '@/core/store'
import {repairKinds} from './kinds'

/**
 * Derived from what both reads answer, so one type serves bills in either direction and follows
 * the api when that changes.
 */
type Line = AnswerOf<RepairApi['getDefectiveRepairBill' | 'getDefectiveReceiveBill']>['details'][number]

@store
export class DefectiveRepairDetailStore extends DetailStore<Answered<'repairOut'>, Line> {
  repairType = RepairType.repair

  constructor(private repairApi: RepairApi) {
    super()
  }
  /**
   * A route that names no type is taken as a bill going out.
   */
  setType(type = RepairType.repair) {
    this.repairType = type
  }
  get kind() {
    return repairKinds[this.repairType]
  }
  /** By style. */
  get details() {
    // A style with three lines of colour and size becomes one group of three, so that its picture
    // and unit are shown once above them.
    return [...grouped(this.lines, line => line.matProductId).values()]
  }
  protected read(id: Id) {
    // Both directions have a reading call of their own, so the id is only meaningful together with
    // the type.
    return this.kind.api(this.repairApi).read({id, wrapper: true})
  }
}

const columns: GroupColumn<Line>[] = [
  {title: '颜色', key: 'qzCaption.spec1Id', width: 110},
  {title: '尺码', key: 'qzCaption.spec2Id', width: 110},
  {title: '数量', key: 'num', width: 110},
]

const Goods = ({lines}: {lines: Line[]}) => {
  // Code, name, pictures and unit are the style's and the same for the group, hence read from its
  // first line only.
  const [first] = lines
  if (!first) return null
  const imageUrls = useGlobalData(DocSvc).picturesIn(first, 'productImgIds')
  return (
    <>
      <View style={{paddingHorizontal: r(12)}}>
        <ProductLine
          product={{code: first.productCode, name: first.productName, imageUrls}}
          side={
            <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
              单位：{first.productUnitName}
            </Txt>
          }
        />
      </View>
      <GroupByView
        manageKeyBoard={false}
        containerStyle={{marginBottom: 0}}
        config={{uiConfig: columns, rows: lines}}
      />
    </>
  )
}

/**
 * The record may still be missing when this is drawn, which is why its fields are read with `?.`.
 * Of the cards only the one at place 0 gets a heading; the later ones continue under it.
 */
export const DefectiveRepairDetailScreen = detailScreen(DefectiveRepairDetailStore, {
  title: ({store}) => `${store.kind.name}详情`,
  setUp: ({store, params}) => store.setType(params.repairType),
  figures: ({store: {record}}) => [{title: '数量', value: record?.totalNum, unit: '件'}],
  facts: ({store: {record, kind}}) => [
    {type: 'billno', title: `${kind.name}批次`, key: 'billNo'},
    {type: 'normal', title: record?.qzCaption?.repairerTypeId, key: 'qzCaption.repairerId'},
    {type: 'normal', title: '仓库', key: 'qzCaption.invId'},
    {type: 'normal', title: '操作人', key: 'qzCaption.staffId'},
    {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD HH:mm'},
  ],
  cards: ({store}) =>
    store.details.map((lines, place) => ({
      title: place ? undefined : `${store.kind.name}详情`,
      body: <Goods lines={lines} />,
    })),
})
