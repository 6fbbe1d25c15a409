import {TextButton} from '@/component/basics/text-button'
import {ifSure} from '@/component/dialogs/busy'
import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {detailScreen, type Id} from '@/component/screens/detail-screen'
import type {AnswerOf} from '@/core/api'
import {BizParamsStore} from '@/core/bizParamsStore'
import {DocSvc} from '@/core/doc/docSvc'
import {sumsOf} from '@/core/material/byUnit'
import {lineOfRow, type MaterialRow} from '@/core/material/skuLine'
import {store} from '@/core/store'
import {PrintStore} from '@/print/printStore'
import {GoodsDetailStore, goodsCards} from '../goods/goodsDetail'
import {type IssueDocument, invInoutTypeName, issueDocument} from './kinds'

type Issued = MaterialRow & {accessoriesUnitName?: string}

type Issue = AnswerOf<IssueDocument['read']>
type Header = Issue['mainBean'] & {invInoutTypeName?: string}

@store
export class InvOutRecordDetailStore extends GoodsDetailStore<Header, Issued> {
  constructor(
    private docSvc: DocSvc,
    private bizParamsStore: BizParamsStore,
    private printStore: PrintStore,
  ) {
    super()
  }
  protected read(id: Id) {
    return issueDocument(this.materialType).read({id, wrapper: true})
  }
  protected partsOf(data?: Issue) {
    const {record, ...parts} = super.partsOf(data)
    return {...parts, record: record && {...record, invInoutTypeName: invInoutTypeName(record.invInoutType)}}
  }
  protected lineOf(row: Issued) {
    const {materialType, docSvc, bizParamsStore} = this
    const line = lineOfRow(row, {
      materialType,
      settings: bizParamsStore.conversionSettings,
      picturesOf: docSvc.getImageUrlsByArr,
    })
    return {...line, stockUnitName: row.accessoriesUnitName ?? row.fabricUnitName ?? ''}
  }
  get canPrint() {
    return !!this.printStore.PCConfig && this.record?.flag !== -1
  }
  async printBills() {
    await issueDocument(this.materialType).print({printConfigId: this.printStore.PCConfig?.id, billId: this.id})
  }
}

export const InvOutRecordDetailScreen = detailScreen(InvOutRecordDetailStore, {
  title: '领料明细',
  setUp: ({store, params}) => store.setMaterialType(params.materialType),
  right: ({store}) =>
    store.canPrint && <TextButton title="打印" onPress={() => ifSure('是否打印?', store.printBills)} />,
  state: ({store: {record}}) => (record && isVoided(record) ? '作废' : undefined),
  figures: ({store: {record, materialLines}}) => [
    {title: '数量', value: record?.totalNum, sums: sumsOf(materialLines.rows, line => line.stockUnitName)},
  ],
  facts: () => [
    {type: 'billno', title: '批次', key: 'billNo'},
    {type: 'billno', title: '生产批次', key: 'producePlanNo'},
    {type: 'normal', title: '状态', key: 'invInoutTypeName'},
    {type: 'normal', title: '加工厂', key: 'qzCaption.providerId'},
    {type: 'normal', title: '仓库', key: 'qzCaption.invId'},
    {type: 'normal', title: '操作人', key: 'qzCaption.recorderId'},
    {type: 'normal', title: '操作时间', key: 'billTime', dateFormat: 'YYYY-MM-DD HH:mm'},
  ],
  cards: ({store}) => goodsCards(store, {title: '领料详情'}),
})
