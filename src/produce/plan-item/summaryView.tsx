import type {ReactNode} from 'react'
import {View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type Product, ProductLine} from '@/component/pictures/product-line'

const {colors} = DefaultTheme

type Amount = number | string | undefined

type Props = {
  product: Product
  summary?: {plannedNum: Amount; deliveryNum: Amount; restNum: Amount}
  /** The trigger of the operations, at the right. */
  menu?: ReactNode
}

/** A style in short: picture, code, name, and how much of it is ordered, stocked in and still to come. */
export const ProductionPlanItemSummaryView = ({product, summary, menu}: Props) => (
  <View>
    <ProductLine product={product} side={menu} />
    {summary && (
      <View style={{flexDirection: 'row', marginTop: 8}}>
        {(['plannedNum', 'deliveryNum', 'restNum'] as const).map((key, place) => (
          <Txt key={key} size={12} color={colors.secondaryInfoColor}>
            {place > 0 && ' / '}
            {['下单', '入库', '待入'][place]}{' '}
            <Txt size={14} bold figures>
              {summary[key] || 0}
            </Txt>
          </Txt>
        ))}
      </View>
    )}
  </View>
)
