import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {byCell, type ColorsAndSizes} from '@/component/quantities/quantity-grid'
import {DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {type AnswerOf, ProduceApi} from '@/core/api'
import {store} from '@/core/store'
import {styleOf} from '../cutSheet'
import {CuttingRecords} from './cuttingRecords'

const {colors} = DefaultTheme

type Line = AnswerOf<ProduceApi['cutSheetDetail']>['details'][number]
type Header = {planNo: string; totalNum: number; croppedNum: number; specs?: ColorsAndSizes}

@store
export class CutSheetsDetailStore extends DetailStore<Header, Line> {
  constructor(private produceApi: ProduceApi) {
    super()
  }
  protected read(id: Id) {
    return this.produceApi.cutSheetDetail({id, wrapper: true})
  }
  protected partsOf(data: any) {
    const {record, lines} = super.partsOf(data)
    return {record: record && {...record, specs: data.matProductInfo}, lines}
  }
}

export const CutSheetsDetailScreen = detailScreen(CutSheetsDetailStore, {
  title: '裁床单详情',
  heading: '款式详情',
  idAt: 'listItem.id',
  about: ({params}) => styleOf(params.listItem),
  facts: () => [{type: 'billno', title: '生产批次', key: 'planNo'}],
  tabs: () => [
    {
      title: '下单',
      tablesTitle: '下单详情',
      tablesSide: ({store: {record}}) => (
        <Txt size={13} figures color={colors.secondaryInfoColor}>
          预裁数/已裁：{record?.totalNum}/
          <Txt size={13} figures color={colors.redColor}>
            {record?.croppedNum}
          </Txt>
        </Txt>
      ),
      tables: ({store: {record, lines}}) => [
        {style: record?.specs, cells: byCell(lines), done: byCell(lines, 'croppedNum')},
      ],
    },
    {title: '裁床', list: header => <CuttingRecords header={header} />},
  ],
})
