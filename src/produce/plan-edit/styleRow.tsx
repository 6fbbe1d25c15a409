/*
 * Shows the style of the plan as a form cell, with the product's picture line below once there is
 * one. A product without a code shows its name in place of the code, and the name isn't repeated.
 */
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {ProductLine} from '@/component/pictures/product-line'
import type {ProductionPlanEditStore} from './planEditStore'

/** The style to be made. It stays where a plan is added to, and where clients have ordered it. */
export const StyleRow = observer(({store}: {store: ProductionPlanEditStore}) => {
  // `chooseStyle` is passed on as a bare function, so it has to work without the store as its
  // receiver.
  const {product, plan, order, imageUrls, chooseStyle} = store
  const isFixed = !!plan || !!order
  return (
    <>
      <FormEditCell
        title="生产款号"
        isRequired
        disabled={isFixed}
        arrowHidden={isFixed}
        value={product && !isFixed ? '重新选择' : ''}
        placeholder={product ? ' ' : '选择'}
        onValueClick={chooseStyle}
      />
      {product && (
        <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
          <ProductLine
            product={{code: product.code || product.name, name: product.code ? product.name : '', imageUrls}}
          />
        </View>
      )}
    </>
  )
})
