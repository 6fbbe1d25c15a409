import {alert} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {type Cells, sumByCell} from '@/component/quantities/quantity-grid'
import {type ChosenSku, type PickedStyle, SkuQuantitySheet} from '@/component/quantities/sku-quantity-sheet'
import type {ScreenNavigation} from '@/component/screens/screen'
import {BizParamsStore} from '@/core/bizParamsStore'
import {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {lineOfGoods} from '@/core/material/goodsLine'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {accessoryUnits, fabricUnits} from '@/core/material/units'
import type {MaterialListRow} from '../material-list/materialListStore'
import {lastGarmentPrices} from './lastPrices'
import type {MaterialLines} from './materialLines'
import {type LinePurpose, purposes, unitIn} from './purposes'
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

type Stock = Pick<SkuSheetParams, 'invId' | 'providerId'> & {taken: Cells}

/** Asks for quantities of one style, by colour and size, beside its stock. */
async function pickStyleLines(productInfo: PickedStyle, {invId, providerId, taken}: Stock, purpose: LinePurpose) {
  const skus = await openLayer<ChosenSku[]>(
    close => <SkuQuantitySheet {...{invId, providerId, taken}} productInfo={productInfo} completionHandler={close} />,
    {maskClosable: false},
  )
  const lines = skus?.map(lineOfSku)
  return lines && purpose === 'purchaseIn' ? priced(lines, providerId) : lines
}

/** What the supplier asked last. */
async function priced(lines: MaterialSkuLine[], providerId: unknown) {
  const last = providerId ? await busy(() => lastGarmentPrices(lines, providerId)) : undefined
  return lines.map(line => ({...line, price: last?.value(line) ?? ''}))
}

/** What is bought in one unit and kept in another can't be bought until somebody has said how they convert. */
function missingRate(materialType: MaterialType, material: MaterialListRow) {
  const [word, unitsOf] = materialType === MaterialType.Fabric ? ['面料', fabricUnits] : ['辅料', accessoryUnits]
  const {rate} = unitsOf(material, useGlobalData(BizParamsStore).conversionSettings)
  return rate === undefined && `请先维护该${word}单位的换算关系`
}

const cellOf = ({spec1Id = '', spec2Id = '', num}: MaterialSkuLine) => ({spec1Id, spec2Id, num})

type Choosing = Omit<SkuSheetParams, 'id' | 'line'> & {lines: MaterialLines; onAdded?: () => void}

/** Has materials or styles picked, one after another, and their lines added to a bill: the picker stays open until 完成. */
export function chooseGoods(navigation: ScreenNavigation, {lines, onAdded, ...sheet}: Choosing) {
  const {materialType, purpose} = sheet
  const unitOf = (id: string) => lines.rows.find(({matId}) => String(matId) === id)?.[unitIn(purpose)] ?? ''
  const selectSKU = () => new Map([...lines.taken].map(([id, num]) => [id, `${num}${unitOf(id)}`]))
  // What is there is moved, also when nobody buys it any more.
  const takesDisabled = ['move', 'out', 'in'].includes(purpose)
  function add(more?: MaterialSkuLine[]) {
    if (!more) return
    lines.add(more)
    onAdded?.()
  }
  const takenOf = (id: unknown) => lines.rows.filter(({matId, num}) => String(matId) === String(id) && Number(num))
  if (materialType === MaterialType.Product)
    return navigation.push('MatManageScreen', {
      selectSKU,
      takesDisabled,
      selectedHandler: async (style: PickedStyle) =>
        add(await pickStyleLines(style, {...sheet, taken: sumByCell(takenOf(style.id).map(cellOf))}, purpose)),
    })
  navigation.push('FabricInvScreen', {
    materialType,
    type: 'choose',
    canReturn: sheet.canReturn,
    selectSKU,
    takesDisabled,
    onSelectHandler: async (material: MaterialListRow) => {
      const {id} = material
      const missing = purposes[purpose].lastPrice && missingRate(materialType, material)
      if (missing) return alert(missing)
      const airGap = lines.rows.find(({matId}) => String(matId) === String(id))?.airGap
      add(await pickMaterialLines({...sheet, id, airGap, taken: takenOf(id)}))
    },
  })
}
