import type {ReactElement} from 'react'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {type Product, ProductLine} from '@/component/pictures/product-line'

type Props = Product & {
  /** At the right. */
  children?: ReactElement | false
}

/** Which material it is about. */
export const MaterialHeading = ({children, ...material}: Props) => (
  <View style={{paddingHorizontal: r(12), paddingVertical: 8}}>
    <ProductLine product={material} side={children} />
  </View>
)
