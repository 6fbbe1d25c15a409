import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {usePageWidth} from '@/component/basics/theme'
import {getAddtionValueTemplate} from '@/component/quantities/size-table-input'
import {SkuGridView} from '@/component/quantities/sku-quantity/skuGridView'
import {type Cells, type ColorsAndSizes, specsOf} from './quantities'
import {useColumns} from './useColumns'

type Props = {
  style?: ColorsAndSizes
  /** As `byCell` makes them of an answer's lines. */
  cells: Cells
  /** A second figure behind each, in red: what was cut, delivered or received of it. */
  done?: Cells
}

/** Quantities by colour and size that are only read, as wide as their place. */
export const QuantityTable = observer(({style, cells, done}: Props) => {
  const specs = specsOf(style)
  const pageWidth = usePageWidth()
  // "12000/11800": a figure is never cut.
  const lengths = [...cells].map(([key, num]) => num.length + (done ? 1 + (done.get(key) ?? '0').length : 0))
  const {width, header, onLayout} = useColumns(specs, Math.max(0, ...lengths))
  return (
    <View onLayout={onLayout}>
      <SkuGridView
        widthByScreen
        header={header}
        addtionValue={getAddtionValueTemplate(specs?.spec1Ids, specs?.spec1Names, header, cells)}
        isSumary={!!done}
        sumaryValue={done}
        containerWidthMinus={pageWidth - 26 - width}
        containerStyle={{marginHorizontal: 0, marginBottom: 0}}
      />
    </View>
  )
})
