import type {AnswerOf, ApiMethod, Either, ProduceApi, RowFrom} from '@/core/api'
import {BillType} from '@/core/enums'
import {permissionMap} from '@/core/permissionMap'

type Right = {id: string}

type Garments = AnswerOf<ProduceApi['outSourceBillDetail']>
type CutPieces = AnswerOf<ProduceApi['cutSheetDetail']>
export type AwaitedLine = Either<Garments['details'][number], CutPieces['details'][number]>
export type AwaitedBill = {
  mainBean: Either<Garments['mainBean'], CutPieces['mainBean']>
  details: AwaitedLine[]
  matProductInfo?: Garments['matProductInfo'] | CutPieces['matProductInfo']
}
/** What has come at one time. */
export type Come = Either<RowFrom<ProduceApi['purBillList']>, RowFrom<ProduceApi['cutSheetRecords']>>

/** What is awaited of a bill, and the records of what has come of it. */
export type AwaitedKind = {
  /** What is done with it; many titles are made of it. */
  word: string
  title: string
  billNo: string
  ordered: string
  done: string
  /** The fields that hold how much is done, and how much is left of a line. */
  doneField: 'deliveryNum' | 'croppedNum'
  leftField: 'deliveryDiffNum' | 'diffNum'
  /** Under which name the person is saved. */
  person: 'warehousingId' | 'operatorId'
  rights: {add: Right; invaild: Right}
  api: {
    bill: ApiMethod<AwaitedBill>
    records: ApiMethod<{rows: Come[]}>
    record: ApiMethod<{details: {spec1Id: number; spec2Id: number; num: number}[]}>
    invalidate: ApiMethod
    save: ApiMethod
  }
}

const {order, cuttingBedOrder} = permissionMap.workbench

const garments = (api: ProduceApi): AwaitedKind => ({
  word: '入库',
  title: '待入库详情',
  billNo: '外发批次',
  ordered: '生产数',
  done: '入库数',
  doneField: 'deliveryNum',
  leftField: 'deliveryDiffNum',
  person: 'warehousingId',
  rights: order.wattingForPurin,
  api: {
    bill: api.outSourceBillDetail,
    records: api.purBillList,
    record: api.purBillDetail,
    invalidate: api.disablePurBill,
    save: api.updatePurBill,
  },
})

const cutPieces = (api: ProduceApi): AwaitedKind => ({
  word: '裁床',
  title: '裁床记录',
  billNo: '裁床批次',
  ordered: '预计裁床数',
  done: '实际裁床数',
  doneField: 'croppedNum',
  leftField: 'diffNum',
  person: 'operatorId',
  rights: cuttingBedOrder,
  api: {
    bill: api.cutSheetDetail,
    records: api.cutSheetRecords,
    record: api.cutSheetRecordDetail,
    invalidate: api.disableCutSheetRecord,
    save: api.updateCutSheetRecord,
  },
})

export const awaitedKind = (type: BillType | undefined, api: ProduceApi) =>
  Number(type) === BillType.CutSheets ? cutPieces(api) : garments(api)
