import {observer} from 'mobx-react-lite'
import {StyleSheet, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {ChoiceChip} from '@/component/basics/choice-chip'
import {DashedButton} from '@/component/basics/dashed-button'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alertConfirm} from '@/component/dialogs/alert'
import type {ScreenNavigation} from '@/component/screens/screen'
import {MaterialType} from '@/core/enums'
import type {SpecItem} from '@/core/material/specs'
import {changeFabric} from '../bill-of-materials/followers'
import type {AccessoriesCopy, MatEditModuleStore} from '../bill-of-materials/matEditModuleStore'
import type {MaterialUsageEntry, UsedMaterial} from '../bill-of-materials/usageEntry'
import {setUsage} from '../usage/usageSettingSheet'
import {MaterialCard, type UsageChip} from './materialCard'
import {accessorCopyItems} from './settingStore'
import {chooseUsageColors} from './usageColorSheet'

const {colors} = DefaultTheme

type Props = {
  bill: MatEditModuleStore
  color: SpecItem
  materialType: UsedMaterial
  navigation: ScreenNavigation
}

/** What garments of one colour take. */
export const ColorCard = observer((props: Props) => {
  const {bill, color, materialType, navigation} = props
  const isFabric = materialType === MaterialType.Fabric
  const entries = [...(bill.usagesOf(materialType).get(color.id) ?? [])]
  const noun = isFabric ? '面料' : '辅料'
  const isTemplate = !isFabric && color.id === bill.accessoriesFirstChooseSpec1Id

  function choose() {
    bill.setCurrentColor(color.id)
    navigation.push('FabricInvScreen', {
      materialType,
      type: 'matUseAge',
      productType: bill.isKnit ? '2' : '1',
      completionHandler() {},
    })
  }
  return (
    <Card>
      <View style={styles.title}>
        <Txt size={15} bold role="heading">
          {color.name}
        </Txt>
        {color.id === bill.firstChooseSpec1Id && (
          <Txt size={12} color={colors.secondaryInfoColor}>
            (成衣颜色)
          </Txt>
        )}
      </View>
      {entries.map(([key, entry], place) => (
        <View key={key}>
          {place > 0 && <DividerLineH style={{marginLeft: r(12)}} />}
          <Material {...props} entry={entry} materialId={key} />
        </View>
      ))}
      {isTemplate && bill.showAccessoriesCopy && <CopyBox bill={bill} />}
      <DashedButton title={`+选择${noun}`} onPress={choose} />
    </Card>
  )
})

const Material = observer((props: Props & {entry: MaterialUsageEntry; materialId: string}) => {
  const {bill, color, materialType, entry, materialId} = props
  const {materialInfo, details} = entry
  const isFabric = materialType === MaterialType.Fabric
  const change = (work: () => unknown) => (isFabric ? changeFabric(bill, color.id, materialId, work) : work())

  async function chooseColors() {
    const chosen = await chooseUsageColors({
      isKinit: bill.isKnit,
      productSpec1: color.name,
      materialInfo,
      useages: details,
    })
    if (!chosen) return
    await change(() => {
      bill.setCurrentColor(color.id)
      bill.addMaterial(materialInfo, chosen, materialType)
    })
  }
  function press() {
    if (isFabric && details.some(({spec1Id}) => !spec1Id)) return chooseColors()
    bill.setCurrentColor(color.id)
    setUsage({materialType, materialInfo})
  }
  return (
    <MaterialCard
      entry={entry}
      chips={isFabric ? fabricChips(entry, bill.isKnit) : accessoryChips(entry, bill.useageBySpec)}
      onPress={press}
      onChip={isFabric ? chooseColors : undefined}
      onDelete={() => change(() => bill.deleteMaterial(color.id, materialId, materialType))}
    />
  )
})

const fabricChips = ({details}: MaterialUsageEntry, isKnit: boolean): UsageChip[] =>
  details.map(({num = '', spec1Id, spec1, colorHex}, place) => ({
    key: String(place),
    num: `${num}${isKnit ? '%' : ''} | `,
    ...(spec1Id && {name: spec1 ?? '', swatch: colorHex}),
  }))

/** One for each size that has a usage of its own. */
const accessoryChips = ({details}: MaterialUsageEntry, isBySize: boolean): UsageChip[] =>
  details.flatMap(({num, nums, spec1 = '', spec2 = ''}, place) =>
    (nums ?? [{name: '', num}]).map((size, i) => ({
      key: `${place} ${i}`,
      num: size.num ?? '',
      name: `${isBySize ? (size.name ?? '') : ''}${spec2}${spec1}`,
    })),
  )

async function copyAs(bill: MatEditModuleStore, state: AccessoriesCopy) {
  if (bill.hasOwnAccessories && !(await alertConfirm('其他颜色有自己的辅料，会被替换，确认吗？'))) return
  bill.copyAs(state)
}

/** How the accessories of the colour that got some first reach the others. */
const CopyBox = observer(({bill}: {bill: MatEditModuleStore}) => (
  <View role="radiogroup" aria-label="所有成衣颜色使用相同辅料" style={styles.copy}>
    <Txt size={13} color={colors.redColor}>
      所有成衣颜色使用相同辅料
    </Txt>
    <View style={styles.options}>
      {accessorCopyItems.map(({title, state}) => (
        <ChoiceChip
          key={title}
          title={title}
          isChosen={state === bill.copyAccessorriesMaterialState}
          onPress={() => copyAs(bill, state)}
        />
      ))}
    </View>
  </View>
))

const styles = StyleSheet.create({
  title: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 4,
    paddingHorizontal: r(12),
    paddingTop: 12,
    paddingBottom: 4,
  },
  copy: {gap: 8, paddingHorizontal: r(12), paddingTop: 10},
  options: {flexDirection: 'row', flexWrap: 'wrap', gap: 8},
})
