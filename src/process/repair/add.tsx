/*
 * Sets up the screen on which a repair bill is entered, whether garments go out or come back.
 * Styles are picked on another screen that calls back here with each one; a sheet then asks for
 * the quantities, and the store takes the chosen lines into the bill. The cards below are drawn
 * from the store's sections, one for a style, and hand every edit back by the line's place in the
 * whole bill. The direction comes with the route and is set in `setUp`; title, columns and save
 * button follow from it.
 */
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DashedButton} from '@/component/basics/dashed-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {ProductLine} from '@/component/pictures/product-line'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import {type ChosenSku, type PickedStyle, SkuQuantitySheet} from '@/component/quantities/sku-quantity-sheet'
import {billScreen} from '@/component/screens/bill-screen'
import type {At} from '@/component/screens/screen'
import {RepairType} from '@/core/enums'
import {AddDefectiveRepairStore, type RepairRow} from './addStore'

const textStyle = {textAlign: 'center'} as const

/** Digits in the middle of their column need no gap before it. */
const figures = {textStyle, marginLeft: 2}

/** What comes back is what was out, whatever is in stock. All columns fit beside the pinned one. */
const headerOf = (isBack: boolean): DataTableColumn<RepairRow>[] => [
  {title: '颜色', key: 'color', width: isBack ? 60 : 70},
  {title: '尺码', key: 'size', width: isBack ? 40 : 50, ...figures},
  {title: '库存', key: 'invnum', width: isBack ? 46 : 54, ...figures},
  ...(isBack ? ([{title: '返修中', key: 'repairing', width: 46, ...figures}] as const) : []),
  {title: '数量', key: 'num', width: isBack ? 60 : 70, type: 'input', keyboardType: 'numeric', textStyle},
  {title: '操作', key: 'delete', width: 44, type: 'oper', textStyle},
]

/** The picker stays open: several styles are added one after another. */
const chooseStyles = ({store, navigation}: At<AddDefectiveRepairStore>) =>
  navigation.push('MatManageScreen', {
    chooseMatType: store.kind.matType,
    repairerId: store.returnerId,
    takesDisabled: true,
    // A function and not a value, so that the picker gets the counts as they are when it asks,
    // after further styles were added too.
    selectSKU: () => store.selectedProductCount,
    async selectedHandler(productInfo: PickedStyle) {
      const {invId, returnerId, kind} = store
      // Read before the sheet opens: these are the pieces of the style in the bill so far, without
      // those about to be chosen.
      const taken = store.takenOf(productInfo.id)
      const skus = await openLayer<ChosenSku[]>(
        close => (
          <SkuQuantitySheet
            invId={invId}
            chooseMatType={kind.matType}
            repairerId={returnerId}
            taken={taken}
            productInfo={productInfo}
            completionHandler={close}
          />
        ),
        {maskClosable: false},
      )
      // A sheet closed without a choice leaves the bill as it was.
      if (skus) store.add(skus)
    },
  })

/**
 * Both are made once, so a table gets the same header object at each drawing.
 */
const headers = {out: headerOf(false), back: headerOf(true)}

type SectionProps = {store: AddDefectiveRepairStore; rows: {row: RepairRow; place: number}[]}

/**
 * All rows of a section share one style, so the first of them supplies the picture and the unit
 * for the card.
 */
const Section = observer(({store, rows}: SectionProps) => {
  const [first] = rows
  if (!first) return null
  // The table knows a row by its index within this card, the store by its place among all lines.
  // With rows at places 0 and 3, index 1 becomes 3; without this step an edit would hit a line of
  // another style.
  const placeOf = (row: number) => rows[row]?.place ?? -1
  return (
    <Card>
      <View style={{padding: r(12), paddingBottom: 0}}>
        <ProductLine product={first.row}>
          <Txt size={12} color={DefaultTheme.colors.secondaryInfoColor}>
            单位：{first.row.unit}
          </Txt>
        </ProductLine>
      </View>
      <DataTableView
        item={{
          header: store.repairType === RepairType.in ? headers.back : headers.out,
          addtionValue: rows.map(({row}) => row),
        }}
        containerWidthMinus={16}
        onValueChange={(_key, num, row) => store.changeLine(placeOf(row), {num})}
        operHandler={row => store.removeLine(placeOf(row))}
      />
    </Card>
  )
})

export const AddDefectiveRepairScreen = billScreen(AddDefectiveRepairStore, {
  title: ({store}) => store.kind.name,
  setUp({store, params}) {
    store.setUp(params.repairType ?? RepairType.repair)
    // The two fetches are handed over without their store although they read `this`, so they have
    // to stay bound to it. Each returns at once while the bill has no lines or its own field is
    // empty.
    store.handleValueChange = ({key}) => busy(key === 'invId' ? store.fetchInvNum : store.fetchRepairing)
  },
  below: at => (
    <>
      <Card>
        <DashedButton hasPlus title="选择款号" onPress={() => chooseStyles(at)} />
      </Card>
      {at.store.sections.map(rows => (
        <Section key={String(rows[0]?.row.styleId)} store={at.store} rows={rows} />
      ))}
    </>
  ),
  save: ({store}) => `确认${store.kind.name}`,
  saved: '操作成功!',
})
