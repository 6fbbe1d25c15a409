import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {byCell, type ColorsAndSizes} from '@/component/quantities/quantity-grid'
import {DetailStore, detailScreen, type Id} from '@/component/screens/detail-screen'
import {type AnswerOf, ProduceApi} from '@/core/api'
import {store} from '@/core/store'
import {type CutSheet, styleOf} from '../cutSheet'
import {CuttingRecords} from './cuttingRecords'

const {colors} = DefaultTheme

type Style = ColorsAndSizes & Pick<CutSheet, 'matProductCode' | 'matProductName'>
type Line = AnswerOf<ProduceApi['cutSheetDetail']>['details'][number]
type Header = {planNo: string; totalNum: number; croppedNum: number; specs?: Style; style?: string}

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
    const specs: Style | undefined = data?.matProductInfo
    const style = [specs?.matProductCode, specs?.matProductName].filter(Boolean).join(' | ')
    return {record: record && {...record, specs, style}, lines}
  }
}

export const CutSheetsDetailScreen = detailScreen(CutSheetsDetailStore, {
  title: '裁床单详情',
  heading: '款式详情',
  idAt: 'listItem.id',
  figures: ({store: {record}}) => [
    {title: '预裁数', value: record?.totalNum, unit: '件'},
    {title: '已裁', value: record?.croppedNum, unit: '件', isRed: true},
  ],
  facts: () => [
    {type: 'billno', title: '生产批次', key: 'planNo'},
    {type: 'normal', title: '款式', key: 'style'},
  ],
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
      product: ({params}) => styleOf(params.listItem),
      tables: ({store: {record, lines}}) => [
        {style: record?.specs, cells: byCell(lines), done: byCell(lines, 'croppedNum')},
      ],
    },
    {title: '裁床', list: header => <CuttingRecords header={header} />},
  ],
})
