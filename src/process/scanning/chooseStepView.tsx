/*
 * Draws the sheet in which process, factory and price are chosen one after another. The store says
 * which step is current, and only that step's part is shown below the row of steps. Choosing a
 * process or a factory moves on by itself, and tapping a step above goes back, or forward as far
 * as the choices allow. Saving on the last step hands the whole choice to `completionHandler`,
 * which in `chooseSteps` closes the layer and so becomes its result.
 */
import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {CommonChooseView} from '@/component/choosers/common-choose-view'
import {alert} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetField, sheetFrame} from '@/component/dialogs/sheet-header'
import {Input} from '@/component/forms/input'
import type {Cells} from '@/component/quantities/quantity-grid'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {noNumber, plainNumber} from '@/core/typedNumber'
import {ChooseStepStore, priceStep, processStep, vuzavadStep} from './chooseStepStore'
import type {ScanChoice} from './scanPurInStore'
import {VuzavadOutReceiveListView} from './vuzavadOutReceiveListView'

const {colors, chosen, border} = DefaultTheme

type Props = {
  producePlanId: string
  /** The style, whose processes are offered. */
  productId: string
  /**
   * An earlier choice to start from. It is read at the first drawing only, so a later change of it
   * has no effect on an open view.
   */
  initialData?: ScanChoice
  /** What was scanned. */
  cells?: Cells
  completionHandler: (choice: ScanChoice) => void
}

export const ChooseStepView = withLocalStore(
  observer(({producePlanId, productId, initialData, cells, completionHandler}: Props) => {
    const store = useLocalStore<ChooseStepStore>()
    // The function given to `useState` runs once, and here before the store is read on the next
    // line, so the earlier choice is there from the first drawing. An effect would come only after
    // it.
    useState(() => store.begin(initialData))
    const {chooseProviderTypeId: step, selectProcessItem: process, selectVuzavadItem: vuzavad} = store

    function save() {
      // Emptiness is tested on the typed text and validity on the converted one, so that an empty
      // field asks for a price while a wrong entry gets the message about numbers. A price of "0"
      // passes: the text is not empty and 0 is not below 0.
      const price = plainNumber(store.processPrice)
      if (!store.processPrice) return alert('请先输入加工价')
      if (!price || Number(price) < 0) return alert(noNumber)
      // The price step is not reached without both, so this serves the types more than the user.
      if (!process || !vuzavad) return
      completionHandler({
        processId: process.id,
        processName: process.name,
        vuzavadId: vuzavad.id,
        vuzavadName: vuzavad.name,
        price,
        awaited: store.awaited,
      })
    }
    return (
      <View style={{flex: 1}}>
        <Steps store={store} />
        {step === processStep && (
          <CommonChooseView
            hideHeader
            singleSelect
            type="productProcess"
            queryCondition={{id: productId}}
            initialValue={process && String(process.id)}
            completionHandler={store.chooseProcess}
          />
        )}
        {step === vuzavadStep && process && (
          <VuzavadOutReceiveListView
            producePlanId={producePlanId}
            processId={String(process.id)}
            vuzavadId={vuzavad && String(vuzavad.id)}
            onSelectItem={item => {
              // The order counts: `chooseVuzavad` sets the factory that `fetchPrice` asks about,
              // and empties the price that it fills only when empty. The price step is already
              // open while the request runs, so a price can be typed before the answer comes.
              store.chooseVuzavad(item)
              busy(() => store.fetchPrice(producePlanId, cells))
            }}
          />
        )}
        {step === priceStep && (
          <>
            <View style={styles.price}>
              <Input
                aria-label="加工价"
                placeholder="请输入加工价"
                keyboardType="numeric"
                value={store.processPrice}
                onChangeText={store.setPrice}
                style={[sheetField, {flex: 1}]}
              />
              <Txt>元</Txt>
            </View>
            <Footer>
              <PrimaryButton title="保存" onPress={save} containerStyle={{flex: 1}} />
            </Footer>
          </>
        )}
      </View>
    )
  }),
  ChooseStepStore,
)

/**
 * Each step after the first draws the line that joins it to the mark above. `goTo` throws where a
 * step is refused; called inside an async function, that becomes a rejected promise for `busy` to
 * deal with and not an exception in the press handler.
 */
const Steps = observer(({store}: {store: ChooseStepStore}) => (
  <View role="tablist" style={styles.steps}>
    {store.chooseTypeList.map(({id, name}) => {
      const isCurrent = id === store.chooseProviderTypeId
      // Relies on the ids rising with the steps. At step 2 the marks of 1 and 2 are filled, and
      // the line leading to 3 is dashed.
      const isReached = id <= store.chooseProviderTypeId
      return (
        <Pressable
          key={id}
          role="tab"
          aria-selected={isCurrent}
          onPress={() => busy(async () => store.goTo(id), {quiet: true})}
          style={({pressed}) => [styles.step, pressed && {backgroundColor: colors.cardBackgroundColor}]}
        >
          {id > processStep && <View style={[styles.line, !isReached && styles.ahead]} />}
          <View style={[styles.mark, isReached && {backgroundColor: chosen.fill}]} />
          <Txt size={15} bold={isCurrent} numberOfLines={2} style={{flex: 1}}>
            {name}
          </Txt>
          <ChevronRight size={16} color={colors.arrowBackgroundColor} />
        </Pressable>
      )
    })}
  </View>
))

/**
 * What a caller has to supply; the handler is left out because the layer's own `close` takes its
 * place.
 */
type Asked = Omit<Props, 'completionHandler'>

/** Undefined where the sheet is closed without a choice. */
export const chooseSteps = (asked: Asked) =>
  openLayer<ScanChoice>(close => (
    <View role="dialog" aria-label="选择加工厂" style={styles.sheet}>
      <SheetHeader title="选择加工厂" onClose={close} />
      <ChooseStepView {...asked} completionHandler={close} />
    </View>
  ))

/**
 * The joining line is computed from these two, so rows must keep this fixed height. The mark is
 * centred, which leaves 17.5 above and below it: the line starts at -17.5, the lower edge of the
 * mark above, and is 35 long, ending at the upper edge of this one.
 */
const [stepHeight, markSize] = [44, 9]

/**
 * Built once when the module loads, so the sheet keeps 0.7 of the screen height as it was then.
 */
const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.7},
  steps: {borderBottomWidth: border.borderWidth, borderBottomColor: colors.divideLineColor},
  step: {height: stepHeight, flexDirection: 'row', alignItems: 'center', gap: 12, paddingHorizontal: r(16)},
  mark: {
    width: markSize,
    height: markSize,
    borderRadius: markSize / 2,
    borderWidth: 1,
    borderColor: chosen.fill,
  },
  // From the mark above to this one.
  line: {
    position: 'absolute',
    left: r(16) + markSize / 2,
    top: -(stepHeight - markSize) / 2,
    height: stepHeight - markSize,
    borderLeftWidth: 1,
    borderColor: chosen.fill,
  },
  ahead: {borderStyle: 'dashed', borderColor: colors.arrowBackgroundColor},
  price: {flex: 1, flexDirection: 'row', alignItems: 'flex-start', gap: 8, padding: r(16)},
})
