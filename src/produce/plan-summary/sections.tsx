import {View} from 'react-native'
import {Figures} from '@/component/basics/figures'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {allowed} from '@/component/lists/choice-tabs'
import type {DetailCard} from '@/component/screens/detail-screen'
import type {ScreenNavigation} from '@/component/screens/screen'
import {sumIn} from '@/core/material/byUnit'
import {permissionMap} from '@/core/permissionMap'
import {type PlanOfNumbers, showNumber} from './numberSheet'
import {behind, type NumberRow, type SectionKey} from './numbers'

const {statistics} = permissionMap

/**
 * A plan's sums as the server counts them: one row in each section, and one a process where work is sent out. A text says
 * why they could not be read.
 */
export type PlanSums = Record<SectionKey, NumberRow[] | string>

type Section = {
  key: SectionKey
  title: string
  right: {id: string}
  /** What each number is called, by its field. */
  figures: Record<string, string>
}

// The rights are those by which roles see these sections already; their names are other sections'.
const sections: Section[] = [
  {
    key: 'product',
    title: '生产',
    right: statistics.productSum,
    figures: {plannedNum: '下单', deliveryNum: '入库', deliveryDiffNum: '待入'},
  },
  {key: 'fabric', title: '面料', right: statistics.planSum, figures: {send: '领料', refund: '退料'}},
  {key: 'accessory', title: '辅料', right: statistics.processOut, figures: {send: '领料', refund: '退料'}},
  {
    key: 'outSource',
    title: '外发',
    right: statistics.fabricSum,
    figures: {outSum: '外发', receiveSum: '接收', diffNum: '待入'},
  },
]

export type SummaryOf = {
  navigation: ScreenNavigation
  sums: PlanSums
  producePlan: PlanOfNumbers
  product?: object
}

/** Whoever may see none of it begins with what was ordered. */
export const mayReadSummary = () => allowed(sections).length > 0

/** How far a plan is, section by section. Every number above 0 opens what is behind it. */
export function summaryCards({navigation, sums, producePlan, product}: SummaryOf): DetailCard[] {
  return allowed(sections).map(section => {
    const {key, title} = section
    const rows = sums[key]
    return {
      title,
      more: {
        title: '查看详情',
        open: () => navigation.push('ProductionPlanSumDetailScreen', {product, producePlan, titleItem: {key, title}}),
      },
      body:
        typeof rows === 'string' ? (
          <NotRead reason={rows} />
        ) : (
          rows.length > 0 && (
            <View style={{gap: 16, paddingHorizontal: r(12)}}>
              {rows.map((row, place) => (
                <Figures key={place} figures={figuresOf(section, row, producePlan)} />
              ))}
            </View>
          )
        ),
    }
  })
}

/** In place of figures that could not be read: the others stand. */
export const NotRead = ({reason}: {reason: string}) => (
  <Txt size={13} color={DefaultTheme.colors.secondaryInfoColor} style={{paddingHorizontal: r(12)}}>
    加载失败，下拉可重试：{reason}
  </Txt>
)

const figuresOf = ({key: section, figures}: Section, row: NumberRow, plan: SummaryOf['producePlan']) =>
  Object.entries(figures).map(([field, name], place) => {
    // A process stands by its name, in place of what is counted first.
    const title = place ? name : (row.processName ?? name)
    const value = Number(row[field] || 0)
    const number = {section, by: 'sum', field, row} as const
    return {
      title,
      sums: sumIn(row, field),
      onPress:
        value > 0 && behind(number) ? () => void showNumber({...number, title: `${title}明细`, plan}) : undefined,
    }
  })
