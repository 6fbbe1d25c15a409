import {View} from 'react-native'
import {ProductLine} from '@/component/pictures/product-line'
import {type OfStyle, productOf} from './styleOf'

/** On a bill's card: the style that the work is about. */
export const CardStyle = ({of}: {of: OfStyle}) => (
  <View style={{paddingVertical: 6}}>
    <ProductLine product={productOf(of) ?? {}} />
  </View>
)
