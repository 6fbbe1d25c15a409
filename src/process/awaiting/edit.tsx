import {observer} from 'mobx-react-lite'
import {Card} from '@/component/basics/card'
import {r} from '@/component/basics/theme'
import {chooseRow} from '@/component/forms/form-store'
import {BillListItemView, type BillRowConfig} from '@/component/lists/bill-list-item-view'
import {markOf} from '@/component/lists/bill-list-item-view/state'
import {byCell, Quantities, QuantityGrid} from '@/component/quantities/quantity-grid'
import {
  EditStore,
  editScreen,
  type Id,
  ifWanted,
  newQuantities,
  type SaveRequest,
} from '@/component/screens/edit-screen'
import {needing} from '@/component/screens/screen/needing'
import {ProduceApi} from '@/core/api'
import {questionAbout} from '@/core/doubts'
import {BillType} from '@/core/enums'
import {PermissionSvc} from '@/core/permissionSvc'
import {UserStore} from '@/core/session/userStore'
import {store} from '@/core/store'
import {PrintApi} from '@/print/printApi'
import {CardStyle} from '../bills/cardStyle'
import {printConfigId} from '../printing'
import {moreThanAwaited, tooMany} from '../process-bill/tooMany'
import {stateTones} from '../tones'
import {type AwaitedBill as Awaited, awaitedKind} from './kinds'

/** What has come of an awaited bill, which is read anew: it proposes what is left by now. */
@store
export class WattingForPurInEditStore extends EditStore<'person'> {
  protected readonly hasDefaults = true
  protected readonly isFinal = true
  quantities = new Quantities()
  billType?: BillType
  billId?: Id
  awaited?: Awaited

  constructor(
    private produceApi: ProduceApi,
    private permissionSvc: PermissionSvc,
    private userStore: UserStore,
  ) {
    super()
  }
  setBill({billType, id}: {billType?: BillType; id?: Id}) {
    this.billType = billType
    this.billId = id
  }
  get kind() {
    return awaitedKind(this.billType, this.produceApi)
  }
  get canSave() {
    return this.permissionSvc.hasPermission(this.kind.rights.add.id)
  }

  protected async read() {
    const answer = await this.kind.api.bill({id: this.billId, wrapper: true})
    if (!answer.data?.mainBean) throw new Error('没有找到这条记录，可能已被删除')
    return answer
  }
  protected show(awaited: Awaited) {
    const {mainBean, matProductInfo, details} = awaited
    if (mainBean.flag === -1) this.refuseVoid()
    this.awaited = awaited
    this.quantities.fill(matProductInfo, this.leftOf(awaited), {open: details})
    super.show()
  }
  private leftOf({details}: Awaited) {
    return byCell(details, line => Math.max(0, Number(line[this.kind.leftField])))
  }
  protected get basis() {
    return this.awaited && [...this.leftOf(this.awaited)]
  }
  get tooMany() {
    const {awaited, quantities} = this
    return awaited ? tooMany({cells: quantities.cells, awaited: this.leftOf(awaited), nameOf: quantities.nameOf}) : []
  }
  /** Part of it has come meanwhile: the form goes on with what is left. */
  protected async renew() {
    this.takeNews((await this.read()).data)
    return newQuantities
  }
  private takeNews(awaited: Awaited) {
    if (awaited.mainBean.flag === -1) this.refuseVoid()
    const before = this.awaited && this.leftOf(this.awaited)
    this.awaited = awaited
    this.quantities.proposeAnew(this.leftOf(awaited), before)
  }
  protected rows() {
    const {userId: id, userName: name} = this.userStore.user
    return [chooseRow('person', `${this.kind.word}人`, {id, name}, {dataKey: 'staff', maskClosable: false})]
  }
  protected get entered() {
    return this.quantities.entered
  }
  protected content() {
    const {kind, awaited} = this
    const {id: relBillId, ver: relBillVer} = awaited?.mainBean ?? {}
    const lineIds = byCell(awaited?.details, 'id')
    const details = this.quantities.toLines().map(({key, ...line}) => ({
      ...line,
      relBillDetId: lineIds.get(key),
      productId: awaited?.matProductInfo?.matProductId,
    }))
    if (!details.length) throw new Error(`请输入${kind.word}数量!`)
    const source = kind.person === 'warehousingId' && {srcType: '2'}
    return {mainBean: {relBillId, relBillVer, ...source, [kind.person]: this.params.person}, details}
  }
  protected write(request: SaveRequest) {
    return this.kind.api.save(request)
  }
}

const Grid = observer(({store}: {store: WattingForPurInEditStore}) => (
  <Card style={{paddingHorizontal: r(12), paddingBottom: 12}}>
    <QuantityGrid quantities={store.quantities} title={`${store.kind.word}数量`} clear="全部清空" />
  </Card>
))

/** Of what the goods have come. */
const Header = observer(({store: {awaited, kind}}: {store: WattingForPurInEditStore}) => {
  const {mainBean, matProductInfo} = awaited ?? {}
  const rows: BillRowConfig<Awaited['mainBean']>[] = [
    {type: 'billno', title: kind.billNo, key: 'billNo'},
    {type: 'custome', children: <CardStyle of={matProductInfo ?? {}} />},
    {type: 'normal', title: '交货时间', key: 'exceptDeliveryDate', dateFormat: 'YYYY-MM-DD'},
  ]
  const {receiptFlag, qzCaption} = mainBean ?? {}
  const tone = stateTones[Number(receiptFlag)] ?? 'off'
  return (
    mainBean && (
      <BillListItemView
        data={mainBean}
        rowConfigs={rows}
        billStateInfo={markOf(qzCaption?.receiptFlag && {text: qzCaption.receiptFlag, tone})}
      />
    )
  )
})

const EditScreen = editScreen(WattingForPurInEditStore, {
  title: ({store}) => `新增${store.kind.word}`,
  setUp: ({store, params}) => store.setBill(params),
  record: () => ({}),
  above: ({store}) => <Header store={store} />,
  below: ({store}) => <Grid store={store} />,
  question: ({store}) => questionAbout([moreThanAwaited(store.tooMany)], `确认${store.kind.word}吗？`),
  saved: '保存成功',
  async after({data}, {store}) {
    const isPrinted = Number(store.billType) !== BillType.CutSheets && printConfigId()
    const bill = {printConfigId: printConfigId(), billId: data.id}
    if (isPrinted) await ifWanted('保存成功，是否打印?', () => new PrintApi().printProductPurInBill(bill))
  },
})

export const WattingForPurInEditScreen = needing(['id'], EditScreen)
