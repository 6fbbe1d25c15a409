/*
 * Lets the user set how urgent a plan is. UrgencyRow shows the value held in the form and opens a
 * sheet, which loads the urgencies and keeps the tapped one to itself. Only the confirm button
 * hands the choice back through `close`, and the row then puts it into the store.
 */
import Siren from 'lucide-react-native/icons/siren'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {Keyboard, Pressable, ScrollView, StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {useLoading} from '@/component/screens/screen/useLoading'
import type {ProductionPlanEditStore} from './planEditStore'
import type {Urgency} from './planRows'

const {colors, chosen} = DefaultTheme

/**
 * For props of {"rgbCode":"#f00"} this gives '#f00'. Missing or empty props are read as an empty
 * object, and broken JSON is caught, so both give `undefined` and a bad entry can't break the
 * rendering.
 */
function colorOf(urgency?: Urgency): string | undefined {
  try {
    return JSON.parse(urgency?.props || '{}').rgbCode
  } catch {
    return
  }
}

export const UrgencyRow = observer(({store}: {store: ProductionPlanEditStore}) => {
  const value = store.itemPropsForKey('urgencyFlag', 'value')
  const paramValue = store.itemPropsForKey<string>('urgencyFlag', 'paramValue')
  // The form holds only the code, so the colour is looked up in the store's urgencies. Without a
  // match the row has neither coloured text nor siren.
  const color = colorOf(store.urgencies.find(({codeValue}) => codeValue === paramValue))
  async function choose() {
    Keyboard.dismiss()
    const urgency = await openLayer<Urgency>(close => (
      <UrgentTypeChooseView selectId={paramValue} load={store.fetchUrgencies} close={close} />
    ))
    // Nothing is handed back where the sheet was closed without a choice, and the urgency set
    // before stays.
    if (urgency) store.setUrgency(urgency)
  }
  return (
    <FormEditCell
      title="设为紧急"
      isRequired
      arrowHidden
      value={value}
      valueTextStlye={color ? {color} : undefined}
      subValue={!!color && <Siren size={16} color={color} style={{marginLeft: 6}} />}
      onValueClick={choose}
    />
  )
})

type Props = {
  /** The `codeValue` of the one set so far. */
  selectId?: string
  /**
   * Called without its store, so it has to be bound. If it fails, the sheet shows the failure in
   * place of the tiles.
   */
  load: () => Promise<Urgency[]>
  close: (urgency?: Urgency) => void
}

const UrgentTypeChooseView = ({selectId, load, close}: Props) => {
  const [urgencies, setUrgencies] = useState<Urgency[]>([])
  // `selectId` only gives the first selection; later taps change this state and leave the form
  // alone.
  const [selected, select] = useState(selectId)
  const {failure} = useLoading(async () => setUrgencies(await load()))
  return (
    <View role="dialog" aria-label="紧急程度" style={styles.sheet}>
      <SheetHeader title="紧急程度" onClose={close} />
      {failure || (
        <ScrollView horizontal role="radiogroup" contentContainerStyle={styles.tiles}>
          {urgencies.map(urgency => {
            // Compared by code, as the selection is a code and not the urgency itself. On
            // confirming, the same code finds the urgency in the list; with nothing selected,
            // `close` gets `undefined`.
            const isChosen = urgency.codeValue === selected
            return (
              <Pressable
                key={urgency.codeValue}
                role="radio"
                aria-checked={isChosen}
                aria-label={urgency.codeName}
                onPress={() => select(urgency.codeValue)}
                style={[styles.tile, isChosen && {borderColor: chosen.text, backgroundColor: chosen.tint}]}
              >
                <Siren size={24} color={colorOf(urgency) ?? 'red'} />
                <Txt size={13}>{urgency.codeName}</Txt>
              </Pressable>
            )
          })}
        </ScrollView>
      )}
      <Footer>
        <PrimaryButton
          title="确定"
          onPress={() => close(urgencies.find(({codeValue}) => codeValue === selected))}
          containerStyle={{flex: 1}}
        />
      </Footer>
    </View>
  )
}

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 268},
  tiles: {flexGrow: 1, alignItems: 'center', gap: 12, paddingHorizontal: r(12)},
  tile: {
    width: 84,
    height: 84,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    borderRadius: 8,
    borderWidth: 1,
    borderColor: colors.divideLineColor,
  },
})
