import {type ReactNode, useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {EmptyView} from '@/component/lists/empty-view'
import {GroupByView, type GroupColumn} from '@/component/lists/group-by-view'
import {ProductLine} from '@/component/pictures/product-line'
import {byCell} from '@/component/quantities/quantity-grid'
import {QuantityTables} from '@/component/screens/detail-screen/quantityTables'
import {useLoading} from '@/component/screens/screen/useLoading'
import {ProduceApi, type RowFrom} from '@/core/api'
import {DocSvc} from '@/core/doc/docSvc'
import {EventTypes, emitter} from '@/core/events'
import {container, useGlobalData} from '@/core/inject'
import {sum} from '@/core/sum'
import {nameOfPlan} from '../plan-item/planRow'
import {type PlanNumber, type RowsBehind, rowsBehind} from './numbers'

/** A plan as far as its numbers need it. */
export type PlanOfNumbers = Parameters<typeof nameOfPlan>[0] & {id: number; productId: number}

type Shown = PlanNumber & {
  /** 下单明细, 领料记录. */
  title: string
  plan: PlanOfNumbers
}

/** Opens what is behind a number of a plan. */
export const showNumber = (shown: Shown) =>
  openLayer(close => (
    <NumberSheet title={`${shown.row?.date ?? ''}${shown.title}`} about={nameOfPlan(shown.plan)} onClose={close}>
      <NumberRows {...shown} />
    </NumberSheet>
  ))

type SheetProps = {title: string; about: string; onClose: () => void; children: ReactNode}

export const NumberSheet = ({title, about, onClose, children}: SheetProps) => (
  <View role="dialog" aria-label={title} style={styles.sheet}>
    <SheetHeader title={title} about={about} onClose={onClose} />
    <ScrollView contentContainerStyle={{paddingTop: 12}}>{children}</ScrollView>
  </View>
)

function NumberRows({plan, ...number}: Shown) {
  const [found, setFound] = useState<RowsBehind>()
  const {failure} = useLoading(async () => {
    const found = await rowsBehind(container.resolve(ProduceApi), plan, number)
    setFound(found)
    // Somebody else has changed the plan: the screens that show its numbers load anew.
    if (sumOf(found) !== Number(number.row?.[number.field])) emitter.emit(EventTypes.PerhapsOutdatedEvent)
  })
  if (!found) return failure || null
  const {rows, style} = found
  if (!rows.length) return <EmptyView style={{paddingTop: 60}} />
  const {processName, processingVuzavadName, vuzavadName} = number.row ?? {}
  if (!style)
    return (
      <>
        {!!vuzavadName && (
          <Txt bold style={{paddingHorizontal: r(12)}}>
            {vuzavadName}
          </Txt>
        )}
        <MaterialRows rows={rows} isAccessories={number.section === 'accessory'} />
      </>
    )
  const title = [processName, processingVuzavadName].filter(Boolean).join(' · ')
  return <QuantityTables tables={[{title, sum: sumOf(found), style, cells: byCell(rows)}]} />
}

const sumOf = ({rows}: RowsBehind) => sum(rows.map(({num}) => num))

type Taken = RowFrom<ProduceApi['fabricTakenByPlan']>

const columnsOf = (isAccessories: boolean): GroupColumn<Taken & {shownColor: string; shownNum: string}>[] => [
  {key: 'fabricId', title: '名称', width: 138, type: 'custome'},
  {key: 'shownColor', title: isAccessories ? '颜色' : '色号', width: 128, type: 'fabricColor', hexColorKey: 'colorHex'},
  {key: 'shownNum', title: '数量', width: 80},
]

/** Lines of fabric or accessories; those of one material stand together. */
function MaterialRows({rows, isAccessories}: {rows: Taken[]; isAccessories: boolean}) {
  const material = isAccessories ? 'accessories' : 'fabric'
  const lines = rows.map(row => ({
    ...row,
    // Zips of one colour differ by their length.
    shownColor: isAccessories ? [row.spec2Name, row.spec1Name].filter(Boolean).join(' ') : row.colorName,
    shownNum: `${row.num}${row.unitName}`,
  }))
  const {getImageUrlsByArr} = useGlobalData(DocSvc)
  return (
    <GroupByView
      manageKeyBoard={false}
      groupRowMinHeight={56}
      config={{uiConfig: columnsOf(isAccessories), rows: lines}}
      renderCustome={(_column, {details: [line]}) => (
        <View style={{alignSelf: 'stretch'}}>
          <ProductLine
            isSmall
            product={{
              code: line[`${material}Code`],
              name: line[`${material}Name`],
              imageUrls: getImageUrlsByArr(line.qzDocCaptions?.[`${material}ImgIds`]),
            }}
          />
        </View>
      )}
    />
  )
}

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.7},
})
