import {observer} from 'mobx-react-lite'
import {useMemo, useState} from 'react'
import {View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme} from '@/component/basics/theme'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import type {OrderedStyle} from './orderedStyle'

type OrderedSku = OrderedStyle['skus'][number]

const num: GroupColumn<OrderedSku> = {
  title: '数量',
  key: 'num',
  width: 66,
  type: 'input',
  keyboardType: 'number-pad',
  placeholder: '0',
  batchEdit: true,
  textStyle: {color: DefaultTheme.colors.redColor},
}
const withStock: GroupColumn<OrderedSku>[] = [
  {title: '颜色', key: 'spec1', width: 80},
  {title: '尺码', key: 'spec2', width: 66},
  {title: '库存', key: 'invNum', width: 62},
  num,
  {title: '小计', key: 'total', width: 74},
]
/** More is added to what the order has. */
const withOrdered: GroupColumn<OrderedSku>[] = [
  {title: '颜色', key: 'spec1', width: 70},
  {title: '尺码', key: 'spec2', width: 52},
  {title: '库存', key: 'invNum', width: 50},
  {title: '已有', key: 'orderedNum', width: 50},
  {...num, title: '增加', width: 60},
  {title: '小计', key: 'total', width: 66},
]
const withoutStock: GroupColumn<OrderedSku>[] = [
  {title: '颜色', key: 'spec1', width: 88},
  {title: '尺码', key: 'spec2', width: 70},
  {...num, width: 84},
  {title: '小计', key: 'total', width: 86},
]

const withSent: GroupColumn<OrderedSku>[] = [
  {title: '颜色', key: 'spec1', width: 76},
  {title: '尺码', key: 'spec2', width: 60},
  {title: '已发', key: 'sendNum', width: 56},
  {...num, width: 66},
  {title: '小计', key: 'total', width: 80},
]

type Props = {
  style: OrderedStyle
  /** Of all colours and sizes, with what is there of each; otherwise of those that are ordered, until more are asked for. */
  hasStock?: boolean
}

/** Each colour and size of an ordered style in a row of its own. */
export const SkuTable = observer(({style, hasStock = false}: Props) => {
  const {quantities, skus} = style
  const [showsAll, setShowsAll] = useState(hasStock)
  const rows = skus.filter(({id}) => showsAll || quantities.cells.has(id))
  const shown = rows.map(({id}) => id).join()
  // Another key typed makes no other rows.
  const inOrder = style.sent.size ? withSent : withoutStock
  const columns = hasStock ? (style.ordered.size ? withOrdered : withStock) : inOrder
  const config = useMemo(() => ({uiConfig: columns, rows}), [style, shown, columns])
  return (
    <View>
      <GroupByView
        manageKeyBoard={false}
        config={config}
        onChangeText={(text, place) => quantities.set(rows[place]?.id ?? '', text)}
        tableName={style.code || style.name}
        onBatchValueChange={text => {
          for (const {id} of rows) quantities.set(id, text)
        }}
        containerStyle={{marginVertical: 0, marginHorizontal: 0}}
      />
      {rows.length < skus.length && (
        <View style={{alignItems: 'center'}}>
          <TextButton title="其他颜色和尺码" onPress={() => setShowsAll(true)} />
        </View>
      )}
    </View>
  )
})
