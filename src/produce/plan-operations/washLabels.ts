import {messageOf} from '@/component/dialogs/busy'
import {ProductApi} from '@/core/api'
import {container} from '@/core/inject'

const question = '确认打印水洗唛吗?'

/** A wash label must say what the garment is made of: who prints them hears when its style doesn't. */
export async function washLabelQuestion(styleId?: number | string) {
  try {
    const {data} = await container.resolve(ProductApi).productDetail({id: styleId})
    const isMissing = data?.product && !data.product.fabricIngredient
    return isMissing ? `这个款号没有填写面料成分，水洗唛上也不会有。\n${question}` : question
  } catch (error) {
    qxlog(`wash labels: ${messageOf(error)}`)
    return question
  }
}
