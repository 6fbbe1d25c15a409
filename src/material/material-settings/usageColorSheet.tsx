/*
 * Lets the user pick one of a fabric's colour numbers for each of its usages and correct the
 * amounts, then answers with the finished usages. `chooseUsageColors` opens the layer; the sheet
 * fills its store with copies of the given usages during the first render and loads the colour
 * numbers separately. Typing and tapping change those copies only and mark the store as changed,
 * which the sheet guard is told. Confirming reads `result`, which checks the amounts and throws on
 * the first bad one, so usages are handed over only when all of them pass.
 */
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {TileGrid} from '@/component/choosers/tile-grid'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {Toast} from '@/component/dialogs/toast'
import {NumberField} from '@/component/forms/number-field'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useLoading} from '@/component/screens/screen/useLoading'
import {FabricApi} from '@/core/api'
import {localizeKey} from '@/core/i18n'
import {useLocalStore, withLocalStore} from '@/core/inject'
import type {Id, MaterialFull} from '@/core/material/record'
import {hexColorIn} from '@/core/material/specs'
import {store} from '@/core/store'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {
  type ChosenMaterial,
  type FabricUsageDetail,
  materialKey,
  typedUsage,
  usageDecimals,
} from '../bill-of-materials/usageEntry'
import {picturesOf} from '../chosenPictures'
import {MaterialHeading} from '../materialHeading'

/**
 * One tile to choose from. Choosing it writes `id`, `name` and `hexColor` to a usage's `spec1Id`,
 * `spec1` and `colorHex`.
 */
type ColorNumber = {id: Id; name: string; hexColor?: string}

/** Which colour number each usage of a fabric takes. */
@store
export class UsageColorStore {
  /** Copies: the bill has them only once they are confirmed. */
  useages: FabricUsageDetail[] = []
  /**
   * Empty until `fetchData` has answered. All usages choose from this one list.
   */
  colorNumbers: ColorNumber[] = []
  /**
   * Goes true with the first edit and is not set back: typing the old value again still counts as
   * a change.
   */
  hasChanged = false
  /**
   * Goes to `usageDecimals` when the amounts are checked. It comes from the sheet's `isKinit`, the
   * same flag that puts % behind the fields.
   */
  private isShare = false

  constructor(private fabricApi: FabricApi) {}

  /**
   * Spreads each usage into a new object, one level deep, so that the edits below can write to
   * them directly while the caller's list stays as it was. Nested values are still shared with the
   * caller, so an edit that reached deeper would need a deeper copy.
   */
  setUp(useages: readonly FabricUsageDetail[], isShare: boolean) {
    this.isShare = isShare
    this.useages = useages.map(useage => ({...useage}))
  }
  /**
   * An answer without details gives an empty list instead of a failure. A rejected request is not
   * caught here; it reaches `useLoading` in the sheet.
   */
  async fetchData(id: string) {
    const {data} = await this.fabricApi.fabricDetail({id, wrapper: true})
    this.setColorNumbers(data?.details ?? [])
  }
  /**
   * A detail without `colorId` gets an empty id and one without a caption an empty name, so
   * neither is undefined where the tiles use them as key and label.
   */
  private setColorNumbers(details: NonNullable<MaterialFull['details']>) {
    this.colorNumbers = details.map(({colorId = '', colorProps, qzCaption}) => ({
      id: colorId,
      name: qzCaption?.colorId ?? '',
      hexColor: hexColorIn(colorProps),
    }))
  }

  /**
   * Keeps the text as it was typed, so that unfinished input can stand in the field; it is parsed
   * only in `result`. `useage` has to be one of the objects in `useages`, or the change goes
   * nowhere.
   */
  setNum(useage: FabricUsageDetail, num: string) {
    useage.num = num
    this.hasChanged = true
  }
  /** Answers why it can't be taken. */
  setUseageItemColor({id, name, hexColor}: ColorNumber, useage: FabricUsageDetail): string | undefined {
    // Skips the usage being changed by identity, so choosing its own colour once more is accepted.
    // Ids are compared as text, so 7 and '7' are the same colour. Example: A has `spec1Id` 7 and B
    // has none; choosing 7 for B returns the refusal and changes nothing, choosing 7 for A goes
    // through.
    const isTaken = this.useages.some(other => other !== useage && String(other.spec1Id) === String(id))
    if (isTaken) return `${name}已经选择`
    // The three belong together: a changed id with the old name or hex value would show the wrong
    // colour. A colour without a hex value writes an empty string, so that the one chosen before
    // doesn't stay behind.
    Object.assign(useage, {spec1Id: id, spec1: name, colorHex: hexColor ?? ''})
    this.hasChanged = true
  }
  /** Fails with the message for the user where something typed is no usage. */
  get result(): FabricUsageDetail[] {
    // Builds new objects in which the parsed amount replaces the text. The store's copies keep
    // what was typed, so the fields still show it after an error. One bad usage fails the whole
    // list.
    return this.useages.map(useage => {
      const num = typedUsage(useage.num, useage.spec1, usageDecimals(this.isShare))
      if (!num) throw new Error('请输入用量')
      return {...useage, num}
    })
  }
}

type Given = {
  isKinit: boolean
  /** The garments' colour. */
  productSpec1: string
  materialInfo: ChosenMaterial
  /**
   * Read once, when the sheet is first rendered.
   */
  useages: readonly FabricUsageDetail[]
}

const Sheet = observer(({close, ...given}: Given & {close: (useages?: FabricUsageDetail[]) => void}) => {
  const {isKinit, productSpec1, materialInfo} = given
  const store = useLocalStore<UsageColorStore>()
  // The state initialiser runs during the first render, so the copies are there before the cards
  // are drawn from them. Calling `setUp` on every render would throw away what the user has typed.
  useState(() => store.setUp(given.useages, isKinit))
  // A failure takes the place of the cards and disables the confirm button, as no colour can be
  // chosen without the list.
  const {failure} = useLoading(() => store.fetchData(materialKey(materialInfo)))
  useSheetGuard({hasChanged: store.hasChanged})
  const title = `${productSpec1}成衣 - ${localizeKey('pleaseSelectColor')}`

  function choose(color: ColorNumber, useage: FabricUsageDetail) {
    const refusal = store.setUseageItemColor(color, useage)
    if (refusal) Toast.show(refusal)
  }
  // `result` is read inside the async function, so a bad amount becomes a rejected promise for
  // `busy` and not an error thrown in the press handler. `close` is then not reached, and the
  // sheet stays open with the input.
  const confirm = () => busy(async () => close(store.result), {quiet: true})
  return (
    <View role="dialog" aria-label={title} style={styles.sheet}>
      <SheetHeader title={title} onClose={close} style={styles.white} />
      <View style={styles.white}>
        <MaterialHeading {...materialInfo} imageUrls={picturesOf(materialInfo)} />
      </View>
      <KeyboardScroll style={{flex: 1}} bottomOffset={16} keyboardShouldPersistTaps="handled">
        {failure ||
          store.useages.map((useage, place) => (
            <Card key={place} style={{paddingHorizontal: r(12), paddingTop: 10}}>
              <NumberField
                title="用量"
                value={useage.num}
                unit={isKinit ? '%' : undefined}
                placeholder="输入用量"
                onChange={text => store.setNum(useage, text)}
              />
              <View style={{paddingTop: 12}}>
                <TileGrid
                  tiles={store.colorNumbers.map(color => ({
                    key: color.id,
                    name: color.name,
                    swatch: color.hexColor,
                    isChosen: String(color.id) === String(useage.spec1Id),
                    onPress: () => choose(color, useage),
                  }))}
                />
              </View>
            </Card>
          ))}
      </KeyboardScroll>
      <Footer>
        <PrimaryButton title="确认选择" disabled={!!failure} onPress={confirm} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

const UsageColorSheet = withLocalStore(Sheet, UsageColorStore)

/** Gives usages that another colour has handed down their colour numbers. Undefined where the sheet is closed. */
export const chooseUsageColors = (given: Given) =>
  openLayer<FabricUsageDetail[]>(close => <UsageColorSheet {...given} close={close} />)

const {colors} = DefaultTheme

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.8, backgroundColor: colors.primaryGroupBackgroundColor},
  white: {backgroundColor: colors.primaryBackgroundColor},
})
