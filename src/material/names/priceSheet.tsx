/*
 * Asks for the price of each of a few rows and answers with the rows once every price is accepted.
 * `enterPrices` opens the layer, the sheet copies the rows into a `PriceStore`, and the table
 * writes typed text to those copies by their position. Saving reads `result`, which parses the
 * text or throws a message with the row's name, so rows are handed over only when none is refused.
 */
import {observer} from 'mobx-react-lite'
import {useMemo, useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {yuan} from '@/core/numberUtil'
import {store} from '@/core/store'
import {sum} from '@/core/sum'
import {noNumber, plainNumber, refuseFiner} from '@/core/typedNumber'

const columns = (title: string, price: string, batchEdit: boolean): GroupColumn<Pick<Priced, 'name' | 'price'>>[] => [
  {key: 'name', title, width: 90},
  {key: 'price', title: price, width: 260, type: 'input', keyboardType: 'numeric', placeholder: '输入价格', batchEdit},
]

/** All of them go into a garment: only what they cost together says something. */
const processes = '工序'

/**
 * Open to further fields, which `fill` and `result` carry along by spreading. That is why
 * `enterPrices` can answer in the caller's own row type: only `price` is replaced.
 */
type Priced = {name?: string; price?: string | number | null; [field: string]: any}

/** What each of a few things costs, while that is typed. */
@store
class PriceStore {
  rows: Priced[] = []
  hasChanged = false

  /**
   * Shallow copies: typing leaves the caller's rows alone, also when the sheet is closed without
   * saving.
   */
  fill(rows: readonly Priced[]) {
    this.rows = rows.map(row => ({...row}))
  }
  /**
   * Adds up the prices as they stand, before `result` has checked them, so the header can follow
   * the typing.
   */
  get total() {
    return sum(this.rows.map(({price}) => price))
  }
  setPrice(text: string, place: number) {
    const row = this.rows[place]
    if (row) row.price = text
    this.hasChanged = true
  }
  /**
   * Puts the same text into every row, also over prices typed earlier.
   */
  setPrices(text: string) {
    for (const place of this.rows.keys()) this.setPrice(text, place)
  }
  /** Fails with the message for the user where something typed is no price. */
  get result(): Priced[] {
    return this.rows.map(row => {
      // A price that was never given or was emptied stays as it is and counts as 0 in the check
      // for negatives, so a row may be saved without one. Anything else has to parse.
      const price = row.price === undefined || row.price === '' ? row.price : plainNumber(String(row.price))
      // `price` is also undefined where the row never had one, so the row's own value is checked
      // too: only something that was there and could not be parsed is refused.
      if (price === undefined && row.price !== undefined) throw new Error(`${row.name}：${noNumber}`)
      if (Number(price ?? 0) < 0) throw new Error(`${row.name}：价格不能小于0`)
      refuseFiner(String(price ?? ''), 4, row.name ?? '')
      return {...row, price}
    })
  }
}

type Props = {
  rows: readonly Priced[]
  /** What they are: 工序, 规格. */
  title: string
  /** For how much of it the price is: 包, 个. */
  unit?: string
  close: (rows?: Priced[]) => void
}

const PriceSheet = observer(({rows, title, unit, close}: Props) => {
  // The initialiser makes one store for the life of the sheet and fills it before the first render
  // reads it. Rows passed in later are not taken over.
  const [store] = useState(() => {
    const store = new PriceStore()
    store.fill(rows)
    return store
  })
  // Two sizes can be priced in one go; a single size can't, nor can processes, however many there
  // are.
  const isAtOnce = title !== processes && rows.length > 1
  // `setPrice` changes rows in place and keeps the array, so typing doesn't make a new `config`;
  // another title, unit or batch setting does. With the unit 包 the column is headed 价格/包.
  const config = useMemo(
    () => ({uiConfig: columns(title, unit ? `价格/${unit}` : '价格', isAtOnce), rows: store.rows}),
    [store, title, unit, isAtOnce],
  )
  useSheetGuard({hasChanged: store.hasChanged})
  // A refused price rejects inside `busy` before `close` is called, so the sheet stays open with
  // what was typed.
  const save = () => busy(async () => close(store.result), {quiet: true})
  return (
    <View role="dialog" aria-label="设置价格" style={styles.sheet}>
      <SheetHeader
        title="设置价格"
        onClose={close}
        leftItem={
          title === processes && (
            <Txt bold figures color={DefaultTheme.colors.priceColor} style={{paddingLeft: 12}}>
              {yuan(store.total, '¥ ')}
            </Txt>
          )
        }
      />
      <View style={{flex: 1}}>
        <GroupByView
          config={config}
          rowHeight={44}
          groupRowMinHeight={44}
          onChangeText={store.setPrice}
          onBatchValueChange={store.setPrices}
        />
      </View>
      <Footer>
        <PrimaryButton title="保存" onPress={save} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

/** Asks what each of them costs. Undefined where the sheet is closed. */
export const enterPrices = <Row extends Priced>(rows: readonly Row[], title = processes, unit?: string) =>
  openLayer<Row[]>(close => <PriceSheet rows={rows} title={title} unit={unit} close={close as never} />, {
    maskClosable: false,
  })

const styles = StyleSheet.create({sheet: {...sheetFrame, height: 480}})
