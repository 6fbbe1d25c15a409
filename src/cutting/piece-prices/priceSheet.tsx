import {observer} from 'mobx-react-lite'
import {useMemo} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {EmptyView} from '@/component/lists/empty-view'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import type {RenderCustome} from '@/component/lists/group-by-view/cells'
import {ProductLine} from '@/component/pictures/product-line'
import {editSheet} from '@/component/screens/edit-sheet'
import {MatProcessPriceEditStore, type PriceLine} from './priceStore'

const columns: GroupColumn<PriceLine>[] = [
  {title: '工序', key: 'name', width: 150, type: 'custome'},
  {
    title: '价格',
    key: 'price',
    width: 170,
    type: 'input',
    placeholder: '请输入',
    keyboardType: 'numeric',
    batchEdit: true,
  },
]

/** A process, with what it is to pay some day. */
const processCell: RenderCustome = (_column, {details: [line]}: {details: PriceLine[]}) => (
  <>
    <Txt size={13} style={{textAlign: 'center'}}>
      {line?.name}
    </Txt>
    {!!line?.later && (
      <Txt size={11} figures color={DefaultTheme.colors.secondaryInfoColor}>
        {line.later}
      </Txt>
    )}
  </>
)

type Props = {store: MatProcessPriceEditStore}

const Prices = observer(({store}: Props) => {
  const {lines} = store
  const config = useMemo(() => ({uiConfig: columns, rows: lines}), [lines])
  return (
    <Card>
      <View style={{padding: r(12), paddingBottom: 0}}>
        <ProductLine product={store.product} />
      </View>
      {lines.length ? (
        <GroupByView
          manageKeyBoard={false}
          rowHeight={44}
          config={config}
          renderCustome={processCell}
          onChangeText={(price, place) => store.changeLine(place, {price})}
          onBatchValueChange={price => store.changeAll({price})}
        />
      ) : (
        <EmptyView desc="请先维护工序" />
      )}
    </Card>
  )
})

/** Sets the piece-rate prices of the style `matId`. */
export const editPrices = editSheet<MatProcessPriceEditStore, unknown, {matId: unknown}>(MatProcessPriceEditStore, {
  title: '设置工价',
  setUp: ({store, params}) => store.setStyle(params.matId),
  record: () => ({}),
  above: ({store}) => (
    <>
      <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor} style={{textAlign: 'center', marginTop: 8}}>
        只需给计件工序设置工价
      </Txt>
      <Prices store={store} />
    </>
  ),
  question: ({store}) => store.question,
  saved: '保存成功!',
})
