import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {r} from '@/component/basics/theme'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {ProductLine} from '@/component/pictures/product-line'
import type {ProductionPlanEditStore} from './planEditStore'

/** The style to be made. It stays where a plan is added to, and where clients have ordered it. */
export const StyleRow = observer(({store}: {store: ProductionPlanEditStore}) => {
  const {product, plan, order, imageUrls, chooseStyle} = store
  if (!product) return <FormEditCell title="生产款号" isRequired placeholder="选择" onValueClick={chooseStyle} />
  const {code, name} = product
  return (
    <View style={{paddingHorizontal: r(12), paddingVertical: 12}}>
      <ProductLine
        product={{code: code || name, name: code ? name : '', imageUrls}}
        side={
          !plan &&
          !order && (
            <View style={{marginRight: -12}}>
              <TextButton title="重新选择" onPress={chooseStyle} />
            </View>
          )
        }
      />
    </View>
  )
})
