import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {CommonChooseView} from '@/component/choosers/common-choose-view'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {addOn} from '@/component/screens/screen'
import {appNavigation} from '@/component/screens/screen/appNavigation'
import {canAddSupplier} from '@/partner'
import {ChooseColorNumView} from './colorNumbers'
import type {MaterialDetailStore} from './materialDetailStore'

const {colors} = DefaultTheme

type Props = {store: MaterialDetailStore; close: () => void}
export type SupplyStep = 0 | 1 | 2

/** The list of a step: what is chosen or added there leads on to the next. */
const Records = observer(({store, step, next}: {store: MaterialDetailStore; step: 0 | 1; next: () => void}) => {
  const {provider, colorCard} = store.supply
  const card = {screen: 'ColorCardDetailScreen', params: {quickAddHandler: {providerInfo: provider}}} as const
  const add = step ? card : (canAddSupplier('fabricprovider') || undefined)?.add
  function take(record?: {id: unknown; codeValue?: string; name: string}) {
    if (!record) return
    if (step) store.takeCard(record)
    else store.takeProvider(record)
    next()
  }
  return (
    <CommonChooseView
      key={step}
      hideHeader
      singleSelect
      title={step ? '色卡' : '供应商'}
      type={step ? 'colorCard' : 'fabricprovider'}
      queryCondition={step ? {providerId: provider.id} : undefined}
      initialValue={String((step ? colorCard : provider).id ?? '')}
      completionHandler={take}
      addHandler={add && (async () => take(await addOn(appNavigation, add)))}
    />
  )
})

const Sheet = observer(({store, close}: Props) => {
  const {supplyStep: step, supply, goToSupply} = store
  const {provider, colorCard} = supply
  return (
    <View role="dialog" aria-label="选择色号" style={styles.sheet}>
      <SheetHeader title="选择色号" onClose={close} />
      {([provider.name || '选供应商', colorCard.name || '选色卡', '选色号'] as const).map((caption, place) => (
        <Pressable
          key={place}
          role="button"
          aria-current={place === step && 'step'}
          onPress={() => goToSupply(place as SupplyStep)}
          style={({pressed}) => [styles.step, pressed && {backgroundColor: colors.cardBackgroundColor}]}
        >
          {place < 2 && <View style={[styles.line, place < step && {borderStyle: 'solid'}]} />}
          <View style={[styles.dot, place <= step && styles.reached]} />
          <Txt bold={place === step} style={{flex: 1}}>
            {caption}
          </Txt>
          <ChevronRight size={16} color={colors.arrowBackgroundColor} />
        </Pressable>
      ))}
      <DividerLineH />
      {step === 2 ? (
        <ChooseColorNumView
          colorCardId={String(colorCard.id)}
          chosen={store.colors}
          onChoose={chosen => {
            store.setColors(chosen)
            close()
          }}
        />
      ) : (
        <Records store={store} step={step} next={() => goToSupply(step ? 2 : 1)} />
      )}
    </View>
  )
})

/** Supplier, his colour card, its colour numbers: all three steps stay in sight, so that one can go back. */
export const chooseSupply = (store: MaterialDetailStore) =>
  openLayer(close => <Sheet store={store} close={close} />, {maskClosable: true})

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 631},
  step: {height: 40, flexDirection: 'row', alignItems: 'center', gap: 10, paddingHorizontal: 16},
  // From its dot down to the next one.
  line: {
    position: 'absolute',
    left: 19.5,
    top: 24,
    height: 32,
    borderLeftWidth: 1,
    borderStyle: 'dashed',
    borderColor: colors.primaryThemeColor,
  },
  dot: {
    width: 8,
    height: 8,
    borderRadius: 4,
    borderWidth: 1,
    borderColor: colors.primaryThemeColor,
  },
  reached: {backgroundColor: colors.primaryThemeColor},
})
