import {openLayer} from '@/component/dialogs/overlay/layers'
import {type ChosenSku, type PickedStyle, SkuQuantitySheet} from '@/component/quantities/sku-quantity-sheet'
import type {ScreenNavigation} from '@/component/screens/screen'
import {MaterialType} from '@/core/enums'
import {lineOfGoods} from '@/core/material/goodsLine'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import type {MaterialRow} from '../material-list/materialListStore'
import type {MaterialLines} from './materialLines'
import {pickMaterialLines} from './skuSheet'
import type {SkuSheetParams} from './skuSheetStore'

const lineOfSku = ({styleId, code, name, unit, imageUrls, color, size, ...sku}: ChosenSku): MaterialSkuLine =>
  lineOfGoods(
    {
      ...{matId: styleId, matCode: code, matName: name, matUnitName: unit},
      ...{spec1Id: sku.spec1Id, spec2Id: sku.spec2Id, num: sku.num, price: sku.price, invNum: sku.invnum},
      qzCaption: {spec1Id: color, spec2Id: size},
    },
    {materialType: MaterialType.Product, picturesOf: () => imageUrls},
  )

type Stock = Pick<SkuSheetParams, 'invId' | 'providerId'>

/** Asks for quantities of one style, by colour and size, beside its stock. */
async function pickStyleLines(productInfo: PickedStyle, stock: Stock) {
  const skus = await openLayer<ChosenSku[]>(
    close => <SkuQuantitySheet {...stock} productInfo={productInfo} completionHandler={close} />,
    {maskClosable: false},
  )
  return skus?.map(lineOfSku)
}

type Choosing = Omit<SkuSheetParams, 'id' | 'line'> & {lines: MaterialLines}

/** Has materials or styles picked, one after another, and their lines added to a bill: the picker stays open until 完成. */
export function chooseGoods(navigation: ScreenNavigation, {lines, ...sheet}: Choosing) {
  const {materialType} = sheet
  const selectSKU = () => lines.taken
  const add = (more?: MaterialSkuLine[]) => more && lines.add(more)
  if (materialType === MaterialType.Product)
    return navigation.push('MatManageScreen', {
      selectSKU,
      selectedHandler: async (style: PickedStyle) => add(await pickStyleLines(style, sheet)),
    })
  navigation.push('FabricInvScreen', {
    materialType,
    type: 'choose',
    canReturn: sheet.canReturn,
    selectSKU,
    onSelectHandler: async ({id}: MaterialRow) => add(await pickMaterialLines({...sheet, id})),
  })
}
