import type {ReactElement} from 'react'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {type Product, ProductLine} from '@/component/pictures/product-line'

type Props = Product & {
  /** At the right. */
  children?: ReactElement | false
  /** In a card that keeps its own room above. */
  isInside?: boolean
}

/** Which material it is about. */
export const MaterialHeading = ({children, isInside, ...material}: Props) => (
  <View style={{paddingHorizontal: r(12), paddingTop: isInside ? 0 : 12, paddingBottom: 8}}>
    <ProductLine product={material} side={children} />
  </View>
)
