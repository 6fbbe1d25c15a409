import ChevronDown from 'lucide-react-native/icons/chevron-down'
import {observer} from 'mobx-react-lite'
import {useCallback, useMemo, useState} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DashedButton} from '@/component/basics/dashed-button'
import {LongList} from '@/component/basics/long-list'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy} from '@/component/dialogs/busy'
import {GroupByView, type GroupColumn, type GroupTable} from '@/component/lists/group-by-view'
import type {PathIn} from '@/core/fieldPath'
import type {AccessoriesUsageLine, FabricUsageLine} from '@/core/material/usageLines'
import {yuan} from '@/core/numberUtil'
import {MaterialPicture} from '../material-settings/materialCard'
import type {MatEditStore} from './styleStore'

const {colors} = DefaultTheme

type Props = {store: MatEditStore}
type Lines = (FabricUsageLine | AccessoriesUsageLine)[]

/** As its table shows it. */
type Row = Partial<FabricUsageLine & AccessoriesUsageLine>

const material = (key: PathIn<Row>): GroupColumn<Row> => ({title: '名称', type: 'custome', key, width: 128})

const fabricHeader = (isKnit: boolean): GroupColumn<Row>[] => [
  material('fabricId'),
  {title: '色号', key: 'colorCode', width: 128, type: 'fabricColor'},
  {title: `用量${isKnit ? '(%)' : ''}`, key: 'dosage', width: 80},
]

function accessoriesHeader(isSplit: boolean): GroupColumn<Row>[] {
  const width = isSplit ? 50 : 70
  return [
    material('accessoriesId'),
    {title: '成衣尺码', key: 'productSpec2Name', width: isSplit ? 60 : 0},
    {title: '颜色', key: 'spec2', width},
    {title: '规格', key: 'spec1', width},
    {title: '用量', key: 'dosage', width},
  ]
}

/** What a style's garments take, colour by colour. */
export const FabricTables = observer(({store}: Props) => {
  const {fabricsInfo, isKnit, overallAttrition, bizParamStore} = store
  const header = useMemo(() => fabricHeader(isKnit), [isKnit])
  const title = `${bizParamStore.mainMaterialName}信息`
  const unitOf = useCallback(
    ({unitName: numUnit}: Lines[number]) => (isKnit ? '' : bizParamStore.fabricStockUnit({qzCaption: {numUnit}})),
    [isKnit, bizParamStore],
  )
  return <Tables title={title} loss={overallAttrition} header={header} lists={fabricsInfo} unitOf={unitOf} />
})

const ownUnit = ({unitName}: Lines[number]) => unitName ?? ''

export const AccessoriesTables = observer(({store}: Props) => {
  const {accessoriesInfo, isSplit, isDetail, overallAccessoriesAttrition, lacking, oldIngredients, bizParamStore} =
    store
  const header = useMemo(() => accessoriesHeader(isSplit), [isSplit])
  const edit = () => busy(store.editMaterials, {quiet: true})
  return (
    <View>
      <Tables
        title="辅料信息"
        loss={overallAccessoriesAttrition}
        header={header}
        lists={accessoriesInfo}
        unitOf={bizParamStore.isEnableAccessoriesPurInUnitConversion ? ownUnit : undefined}
      />
      {[lacking, oldIngredients].filter(Boolean).map(text => (
        <Txt key={text} size={13} color={colors.redColor} style={styles.lacking}>
          {text}
        </Txt>
      ))}
      {!isDetail && <DashedButton title="+新增面辅料" onPress={edit} />}
    </View>
  )
})

type TablesProps = {
  title: string
  loss: string
  header: GroupColumn<Row>[]
  lists: Lines[]
  /** In which a line's usage is counted, where its price is for another one. */
  unitOf?: (line: Lines[number]) => string
}

/** Rows that are drawn at once. Of a style with more, one colour is open and the others open by a tap. */
const mostRows = 80

function Tables({title, loss, header, lists, unitOf}: TablesProps) {
  const filled = lists.filter(lines => lines.length > 0)
  if (!filled.length) return null
  const isLong = filled.flat().length > mostRows
  return (
    <View>
      <View style={styles.title}>
        <Txt size={15} bold role="heading">
          {title}
        </Txt>
        <Txt size={12} figures color={colors.tertiaryInfoColor}>
          (整体损耗{loss}%)
        </Txt>
      </View>
      <LongList>
        {filled.map((lines, place) => (
          <ColorTable
            key={lines[0]?.productSpec1Id}
            lines={lines}
            header={header}
            unitOf={unitOf}
            opensFirst={!isLong || !place}
          />
        ))}
      </LongList>
    </View>
  )
}

type ColorProps = Pick<TablesProps, 'header' | 'unitOf'> & {lines: Lines; opensFirst: boolean}

function ColorTable({lines, header, unitOf, opensFirst}: ColorProps) {
  const [isOpen, setOpen] = useState(opensFirst)
  const config = useMemo(
    (): GroupTable<Row> => ({
      uiConfig: header,
      rows: lines.map((line, id) => ({
        ...line,
        id,
        color: 'colorHex' in line && line.colorHex,
        dosage: `${line.dosage ?? ''}${unitOf?.(line) ?? ''}`,
        priceUnit: unitOf && (line.boughtIn || line.unitName),
      })),
    }),
    [header, lines, unitOf],
  )
  return (
    <View style={{paddingBottom: 4}}>
      <Pressable role="button" aria-expanded={isOpen} onPress={() => setOpen(!isOpen)} style={styles.color}>
        <Txt bold style={{flexShrink: 1}}>
          {lines[0]?.productColorName}
        </Txt>
        <ChevronDown
          size={14}
          color={colors.tertiaryInfoColor}
          style={isOpen ? {transform: [{rotate: '180deg'}]} : undefined}
        />
      </Pressable>
      {isOpen && (
        <GroupByView
          config={config}
          groupRowMinHeight={75}
          manageKeyBoard={false}
          containerStyle={styles.table}
          renderCustome={(_column, {details: [line]}) => <Material line={line} />}
        />
      )}
    </View>
  )
}

/** Prices are there only for those who may see them. */
const Material = ({line}: {line: FabricUsageLine & AccessoriesUsageLine & {priceUnit?: string}}) => (
  <View style={styles.material}>
    <MaterialPicture pictures={line.imageUrls} area={line.dosageAreaName} />
    <View style={{flex: 1}}>
      <Txt size={12}>{[line.code, line.name].filter(Boolean).join(' | ')}</Txt>
      {!!line.provider && (
        <Txt size={11} numberOfLines={2} color={colors.tertiaryInfoColor}>
          {line.provider}
        </Txt>
      )}
      {line.price !== undefined && (
        <Txt size={11} figures color={colors.priceColor}>
          {yuan(line.price)}
          {!!line.priceUnit && `/${line.priceUnit}`}
        </Txt>
      )}
    </View>
  </View>
)

const styles = StyleSheet.create({
  title: {flexDirection: 'row', alignItems: 'baseline', gap: 6, paddingHorizontal: r(12), paddingTop: 12},
  color: {minHeight: 40, flexDirection: 'row', alignItems: 'center', gap: 4, paddingHorizontal: r(12)},
  lacking: {paddingHorizontal: r(12), paddingTop: 12},
  table: {marginTop: 0, marginBottom: 8},
  material: {width: '100%', flexDirection: 'row', gap: 6, paddingVertical: 8},
})
