import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Page} from '@/component/basics/page'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {TileGrid} from '@/component/choosers/tile-grid'
import {SortableRows} from '@/component/lists/sortable-rows'
import {Facts} from '@/component/screens/detail-screen/facts'
import {NavigationHeader} from '@/component/screens/navigation-header'
import type {Examples} from './frame'

const processes = ['裁剪', '印花', '车缝', '锁眼钉扣', '整烫', '包装', '缩绒']

function Tiles() {
  const [chosen, setChosen] = useState(['裁剪', '车缝'])
  const toggle = (name: string) =>
    setChosen(chosen.includes(name) ? chosen.filter(other => other !== name) : [...chosen, name])
  return (
    <Page>
      <NavigationHeader titleItem="选择工序" />
      <Card>
        <View style={{padding: r(12), paddingBottom: 2}}>
          <TileGrid
            tiles={processes.map(name => ({
              key: name,
              name,
              badge: name === '锁眼钉扣' ? undefined : '内置',
              isChosen: chosen.includes(name),
              place: chosen.indexOf(name) + 1 || undefined,
              onPress: () => toggle(name),
            }))}
          />
        </View>
      </Card>
      <Card>
        <View style={{padding: r(12), paddingBottom: 2}}>
          <TileGrid tiles={chosen.map(name => ({key: name, name, onRemove: () => toggle(name)}))} />
        </View>
      </Card>
    </Page>
  )
}

function Sorted() {
  const [rows, setRows] = useState(processes)
  return (
    <Page>
      <NavigationHeader titleItem="工序流程" />
      <ScrollView>
        <Card style={{paddingVertical: 12}}>
          <SortableRows
            rows={rows}
            keyOf={name => name}
            nameOf={name => name}
            renderRow={name => <Txt style={{flex: 1}}>{name}</Txt>}
            onSort={setRows}
            onRemove={place => setRows(rows.filter((_, at) => at !== place))}
          />
        </Card>
      </ScrollView>
    </Page>
  )
}

const payment = {
  billNo: 'FK27010024',
  bankName: '建设银行',
  bankCard: '6217003320012345678',
  totalMoney: 5200,
  favorMoney: 20,
  remark: '十二月货款，其中两单的尾款下月一起结',
  qzCaption: {traderId: '绍兴柯桥锦绣纺织'},
}

const Known = () => (
  <Page>
    <NavigationHeader titleItem="付款单详情" />
    <Facts
      title="单据详情"
      state="已作废"
      data={payment}
      rows={[
        {type: 'billno', title: '批次', key: 'billNo'},
        {type: 'normal', title: '收款方', key: 'qzCaption.traderId'},
        {type: 'normal', title: [{title: '收款银行'}, {}], key: ['bankName', 'bankCard']},
        {type: 'boldValue', title: '付款金额', key: 'totalMoney', valuePrefix: '¥'},
        {
          type: 'normal',
          title: '优惠',
          key: 'favorMoney',
          valuePrefix: '¥',
          valueStyle: {color: DefaultTheme.colors.redColor},
        },
        {type: 'normal', title: '备注', key: 'remark'},
      ]}
    />
  </Page>
)

export const rows: Examples = {多选块: Tiles, 拖动排序: Sorted, 单据详情: Known}
