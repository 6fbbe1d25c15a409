import ChevronDown from 'lucide-react-native/icons/chevron-down'
import ChevronUp from 'lucide-react-native/icons/chevron-up'
import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {type DataTableColumn, DataTableView} from '@/component/quantities/data-table-view'
import {minusCard, tableFrame} from '@/component/quantities/data-table-view/frame'
import {NotRead} from '../plan-summary/sections'
import {showFinished} from './finishSheet'
import type {
  Bought,
  FactoryProgress,
  InUnits,
  Plan,
  ProductionPlanDetailStore,
  Progress,
  Taken,
} from './planDetailStore'
import {ProgressBarView} from './progressBarView'

const {colors} = DefaultTheme

type Entry = {
  name: string
  detail: string
  process?: Progress['outProcessProgress'][number]
}

const slashed = (...nums: (number | string)[]) => nums.join(' / ')

/** Metres and kilograms add up to nothing: each unit has a line. */
const inUnits = <Sums extends object>(sums: InUnits<Sums>, say: (sums: Sums) => string) =>
  sums.byUnit ? sums.byUnit.map(own => `${say(own)} ${own.unit}`).join('\n') : say(sums)

/** From the first purchase to the last process, in the order in which it goes. */
export function progressOf(progress: Progress, mainMaterial: string): Entry[] {
  const {fabricPurOrderSum, accessoriesPurOrderSum, fabricTakenDistribution, accessoriesTakenDistribution} = progress
  const bought = (sums: InUnits<Bought>) =>
    inUnits(sums, ({totalNum, receiptNum}) => `采购/入库：${slashed(totalNum, receiptNum)}`)
  const taken = (sums: InUnits<Taken>) =>
    inUnits(
      sums,
      ({takenNum, replenishNum, refundNum}) => `发料/补料/退料：${slashed(takenNum, replenishNum, refundNum)}`,
    )
  return [
    {name: `${mainMaterial}采购`, detail: bought(fabricPurOrderSum)},
    {name: '辅料采购', detail: bought(accessoriesPurOrderSum)},
    {name: `领${mainMaterial}`, detail: taken(fabricTakenDistribution)},
    {name: '领辅料', detail: taken(accessoriesTakenDistribution)},
    ...progress.outProcessProgress.map(process => ({
      name: process.processName,
      detail: `下单/接收：${slashed(process.outNum, process.finishNum)}`,
      process,
    })),
  ]
}

export const ProgressLines = observer(({store}: {store: ProductionPlanDetailStore}) => {
  const {record, mainMaterialName} = store
  if (!record) return null
  if (typeof record.progress === 'string') return <NotRead reason={record.progress} />
  const entries = progressOf(record.progress, mainMaterialName)
  return (
    <View style={{paddingHorizontal: r(12)}}>
      {entries.map((entry, place) => (
        <Line
          key={entry.process?.processId ?? entry.name}
          entry={entry}
          isLast={place === entries.length - 1}
          plan={record}
        />
      ))}
    </View>
  )
})

type LineProps = {entry: Entry; isLast: boolean; plan: Plan}

function Line({entry: {name, detail, process}, isLast, plan}: LineProps) {
  const [isOpen, setOpen] = useState(false)
  const [out, finished] = [Number(process?.outNum ?? 0), Number(process?.finishNum ?? 0)]
  const Icon = isOpen ? ChevronUp : ChevronDown
  return (
    <View style={styles.line}>
      <View style={styles.rail}>
        <View style={styles.dot} />
        {!isLast && <View style={styles.dashes} />}
      </View>
      <View style={{flex: 1, paddingBottom: 16}}>
        <View style={{flexDirection: 'row'}}>
          <View style={{flex: 1, gap: 2}}>
            <Txt bold>{name}</Txt>
            <Txt size={13} figures color={colors.secondaryInfoColor}>
              {detail}
            </Txt>
          </View>
          {!!process?.details.length && finished > 0 && (
            <Press
              label={`${name} ${isOpen ? '收起' : '展开'}`}
              reach={10}
              onPress={() => setOpen(!isOpen)}
              style={styles.fold}
            >
              <Txt size={13} color={colors.primaryThemeColor}>
                {isOpen ? '收起' : '展开'}
              </Txt>
              <Icon size={14} color={colors.primaryThemeColor} />
            </Press>
          )}
        </View>
        {out > 0 && finished > 0 && (
          <View style={{flexDirection: 'row', alignItems: 'center'}}>
            <Txt size={13} figures color={colors.secondaryInfoColor}>
              加工厂进度：{finished}
            </Txt>
            <ProgressBarView progress={Math.floor((finished / out) * 100)} />
          </View>
        )}
        {isOpen && process && <Factories process={process} plan={plan} />}
      </View>
    </View>
  )
}

const columns: DataTableColumn<FactoryProgress>[] = [
  {key: 'processingVuzavadName', title: '加工厂', width: 134},
  {key: 'outNum', title: '下单', width: 62},
  {key: 'finishNum', title: '进度', width: 62},
]

type FactoriesProps = {process: NonNullable<Entry['process']>; plan: Plan}

/** Who has the process; a tap tells in which colours and sizes. */
const Factories = ({process, plan}: FactoriesProps) => (
  <DataTableView
    showArrow
    item={{header: columns, addtionValue: process.details}}
    selectRowHandler={place => showFinished({plan, process, factory: process.details[place] as FactoryProgress})}
    containerWidthMinus={minusCard + r(24) - 4}
    containerStyle={{...tableFrame, marginHorizontal: 0, marginBottom: 0, padding: 0}}
  />
)

const styles = StyleSheet.create({
  line: {flexDirection: 'row', minHeight: 60},
  rail: {width: 20, alignItems: 'flex-start', paddingTop: 6},
  dot: {
    width: 8,
    height: 8,
    borderWidth: 2,
    borderRadius: 4,
    borderColor: colors.redColor,
    backgroundColor: colors.primaryBackgroundColor,
  },
  dashes: {
    flex: 1,
    width: 0,
    marginLeft: 3.5,
    marginBottom: -6,
    borderLeftWidth: 1,
    borderStyle: 'dashed',
    borderColor: colors.redColor,
  },
  fold: {flexDirection: 'row', alignItems: 'center', alignSelf: 'flex-start'},
})
