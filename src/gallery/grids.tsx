import {runInAction} from 'mobx'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {Page} from '@/component/basics/page'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {Toast} from '@/component/dialogs/toast'
import {getFormItem} from '@/component/forms/form-store'
import {GroupByView, type GroupTable} from '@/component/lists/group-by-view'
import {RefreshState} from '@/component/lists/refresh-list-view'
import {DataTableView} from '@/component/quantities/data-table-view'
import {
  byCell,
  Filled,
  type Filling,
  Qualities,
  QualityGrid,
  QualityTotals,
  Quantities,
  QuantityGrid,
  QuantityTable,
} from '@/component/quantities/quantity-grid'
import {SkuQuantityGridView, SkuQuantityStore} from '@/component/quantities/sku-quantity'
import {SkuQuantitySheet} from '@/component/quantities/sku-quantity-sheet'
import {NavigationHeader} from '@/component/screens/navigation-header'
import {store} from '@/core/store'
import type {Examples} from './frame'

const colorNames =
  '黑色,米白,雾霾蓝,酒红,卡其,军绿,浅灰,藏青,粉色,焦糖,鹅黄,墨绿,驼色,豆沙,天蓝,杏色,砖红,银灰,橘色,香槟'
const sizeNames = '90,100,110,120,130,140,S,M,L,XL,2XL,3XL'

const firstOf = (names: string, count: number) => names.split(',').slice(0, count).join()

const idsOf = (names: string, first: number) =>
  names
    .split(',')
    .map((_, place) => place + first)
    .join()

function styleWith(colors: number, sizes: number) {
  const spec1Names = firstOf(`${colorNames},${colorNames.replaceAll(',', '条纹,')}`, colors)
  const spec2Names = firstOf(sizeNames, sizes)
  return {spec1Names, spec2Names, spec1Ids: idsOf(spec1Names, 500), spec2Ids: idsOf(spec2Names, 10)}
}

@store
class StockInStore extends SkuQuantityStore {
  get canSave() {
    return true
  }
  async save() {
    await new Promise(resolve => setTimeout(resolve, 600))
    throw new Error('入库数量超过下单数量')
  }
}

function someQuantities({spec1Ids, spec2Ids}: ReturnType<typeof styleWith>) {
  const cells = new Map<string, string>()
  for (const [row, color] of spec1Ids.split(',').slice(0, 5).entries())
    for (const [column, size] of spec2Ids.split(',').entries())
      cells.set(`${color}_${size}`, ['', '20', '40', '60', '60', '40'][(row + column) % 6] ?? '')
  return cells
}

function filled(colors: number, sizes: number, filling?: Filling) {
  const quantities = new Quantities()
  const style = styleWith(colors, sizes)
  quantities.fill(style, someQuantities(style), filling)
  return quantities
}

/** Names and figures as long as those of a large order from abroad. */
const large = {
  spec1Names: '军绿拼白,军绿拼黑,深咖啡色拼驼色',
  spec2Names: 'S,M,L,XL',
  spec1Ids: '1,2,3',
  spec2Ids: '4,5,6,7',
}
const thousands = new Map(
  [1, 2, 3].flatMap(color => [4, 5, 6, 7].map(size => [`${color}_${size}`, `${8000 + color * 1213 + size * 97}`])),
)

const open = [500, 501, 502].flatMap((spec1Id, place) =>
  [10, 11, 12].slice(0, 3 - place).map(spec2Id => ({spec1Id, spec2Id, num: 40 + place * 20})),
)
const planned = byCell(open)

const picture = (color: string) => {
  const uri = `data:image/svg+xml,${encodeURIComponent(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><rect width="9" height="9" fill="${color}"/></svg>`)}`
  return [{uri, org: uri}]
}

const styles = [
  {code: 'K8806', name: '圆领短袖上衣', pictures: picture('#f6d5cc'), num: 2460, index: 1},
  {code: 'K8812', name: '连帽卫衣', pictures: picture('#c9d6e4'), num: 1980, index: 2},
  {code: 'K8790', name: '束脚运动裤', pictures: picture('#d9dccb'), num: 1320, index: 3},
  {code: 'K8731', name: '条纹长袖', pictures: picture('#e8dcf0'), num: 860, index: 4},
]

const packages = Array.from({length: 2000}, (_, place) => ({
  id: place,
  no: place + 1,
  color: colorNames.split(',')[place % 20],
  size: sizeNames.split(',')[place % 12],
  num: 40 + (place % 7) * 5,
}))

const fabrics = (): GroupTable => ({
  uiConfig: [
    {key: 'colorName', title: '色号', width: 90, type: 'fabricColor'},
    {key: 'batchNo', title: '批号', width: 80},
    {key: 'invNum', title: '库存', width: 80},
    {key: 'num', title: '数量', width: 99, type: 'input', keyboardType: 'numeric', batchEdit: true},
  ],
  rows: [
    {colorName: '12# 黑色', hexColor: '#222', batchNo: 'A240311', invNum: 320.5, num: ''},
    {colorName: '31# 酒红', hexColor: '#7d1f2b', batchNo: 'A240311', invNum: 96, num: '12.5'},
    {colorName: '12# 黑色', hexColor: '#222', batchNo: 'A240402', invNum: 41, num: ''},
  ],
})

const pickedStyle = () => {
  const {spec1Ids, spec2Ids, spec1Names, spec2Names} = styleWith(3, 4)
  return {
    id: 1,
    code: 'K8806',
    name: '圆领短袖上衣',
    spec1Ids,
    spec2Ids,
    costPrice: 38.5,
    qzCaption: {spec1Ids: spec1Names, spec2Ids: spec2Names, numUnitId: '件'},
  }
}

export const grids: Examples = {
  数量录入: () => {
    const [few] = useState(() => {
      const quantities = new Quantities()
      quantities.fill(styleWith(3, 3), undefined, {open, hints: planned})
      return quantities
    })
    const [many] = useState(() => filled(14, 6))
    return (
      <Page>
        <NavigationHeader titleItem="数量录入" />
        <ScrollView>
          <View style={{padding: 12, gap: 12}}>
            <QuantityGrid quantities={few} title="转交数量" clear="清空" />
            <QuantityGrid quantities={many} title="生产数量" clear="全部清空" />
          </View>
        </ScrollView>
      </Page>
    )
  },
  三种品质: () => {
    const [received] = useState(() => {
      const qualities = new Qualities()
      qualities.propose(styleWith(3, 3), planned, open)
      return qualities
    })
    const {qualified, defective, scraps, awaited} = received
    const save = async () => Toast.show(`${received.toLines().length} 行`)
    return (
      <Page>
        <NavigationHeader titleItem="三种品质" />
        <ScrollView
          style={{flex: 1, backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}
          contentContainerStyle={{paddingHorizontal: 12}}
        >
          <QualityGrid qualities={received} title="接收数量" clear="全部清空" />
        </ScrollView>
        <View style={{padding: 12, gap: 4, backgroundColor: DefaultTheme.colors.primaryBackgroundColor}}>
          <QualityTotals qualities={received} />
          <Filled title="待入" awaited={awaited} filled={[qualified, defective, scraps]} />
        </View>
        <Footer>
          <PrimaryButton title="确认接收" onPress={() => busy(save)} containerStyle={{flex: 1}} />
        </Footer>
      </Page>
    )
  },
  大表: () => {
    const [quantities] = useState(() => filled(30, 12))
    return (
      <Page>
        <NavigationHeader titleItem="大表" />
        <View style={{padding: 12}}>
          <QuantityGrid quantities={quantities} />
        </View>
      </Page>
    )
  },
  入库数量: () => {
    const [quantities] = useState(() => {
      const stockIn = new StockInStore()
      runInAction(() => {
        stockIn.quantities = filled(4, 4)
        stockIn.mainItems = [getFormItem({key: 'invId', title: '仓库', value: '成品仓', isRequired: true})]
      })
      return stockIn
    })
    return (
      <Page>
        <NavigationHeader titleItem="入库数量" />
        <SkuQuantityGridView store={quantities} tableName="合格品数量" saveButtonTitle="确认入库" />
      </Page>
    )
  },
  只读数量: () => {
    const style = styleWith(5, 4)
    const cells = someQuantities(style)
    return (
      <Page>
        <NavigationHeader titleItem="只读数量" />
        <ScrollView contentContainerStyle={{gap: 12, padding: 12}}>
          <QuantityTable style={style} cells={cells} />
          <QuantityTable style={style} cells={cells} done={planned} />
          <QuantityTable style={large} cells={thousands} done={thousands} />
        </ScrollView>
      </Page>
    )
  },
  数据表: () => (
    <Page>
      <NavigationHeader titleItem="数据表" />
      <ScrollView contentContainerStyle={{gap: 12}}>
        <DataTableView
          showArrow
          rowStyle={{height: 50}}
          selectRowHandler={row => Toast.show(styles[row]?.name ?? '')}
          item={{
            header: [
              {title: '排名', key: 'index', width: 40, type: 'ranking'},
              {title: '款式', key: 'pictures', width: 150, type: 'product'},
              {title: '下单量', key: 'num', width: 70},
            ],
            addtionValue: styles,
          }}
        />
        <DataTableView
          operHandler={row => Toast.show(`删除 ${styles[row]?.code}`)}
          item={{
            header: [
              {title: '款号', key: 'code', width: 70},
              {title: '名称', key: 'name', width: 130},
              {title: '下单量', key: 'num', width: 80},
              {title: '包号', key: 'index', width: 80},
              {title: '操作', key: 'delete', width: 60, type: 'oper'},
            ],
            addtionValue: styles,
          }}
        />
      </ScrollView>
    </Page>
  ),
  长数据表: () => (
    <Page>
      <NavigationHeader titleItem="长数据表" />
      <DataTableView
        refreshState={RefreshState.NoMoreData}
        onHeaderRefresh={() => Toast.show('刷新')}
        item={{
          header: [
            {title: '包号', key: 'no', width: 70},
            {title: '颜色', key: 'color', width: 120},
            {title: '尺码', key: 'size', width: 100},
            {title: '层数', key: 'num', width: 80},
          ],
          addtionValue: packages,
        }}
      />
    </Page>
  ),
  分组表: () => {
    const [table] = useState(fabrics)
    const [lines] = useState(
      (): GroupTable => ({
        uiConfig: [
          {key: 'color', title: '颜色', width: 90},
          {key: 'size', title: '尺码', width: 70},
          {key: 'num', title: '扎数', width: 130, type: 'stepperinput'},
          {key: 'copy', title: '复制', width: 59, type: 'oper'},
        ],
        rows: ['黑色 M', '黑色 L', '米白 M'].map(name => {
          const [color, size] = name.split(' ')
          return {color, size, num: 3}
        }),
      }),
    )
    return (
      <Page>
        <NavigationHeader titleItem="分组表" />
        <GroupByView
          config={table}
          onAddBatch={row => Toast.show(`添加批次 ${row}`)}
          onDelete={row => Toast.show(`删除 ${row}`)}
          onBatchValueChange={value => Toast.show(`全部 ${value}`)}
        />
        <GroupByView config={lines} manageKeyBoard={false} operHandler={row => Toast.show(`复制 ${row}`)} />
      </Page>
    )
  },
  款式数量: () => (
    <Page>
      <NavigationHeader titleItem="款式数量" />
      <View style={{padding: 12, minHeight: Screen.height / 2}}>
        <PrimaryButton
          title="选择数量"
          onPress={() =>
            openLayer(
              close => (
                <SkuQuantitySheet
                  productInfo={pickedStyle()}
                  completionHandler={lines => {
                    close()
                    Toast.show(`${lines.length} 行`)
                  }}
                />
              ),
              {maskClosable: false},
            )
          }
        />
      </View>
    </Page>
  ),
}
