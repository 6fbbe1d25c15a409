/*
 * Opens a sheet on one factory's share of a process and loads its quantities by colour and size.
 * The caller's totals in factory serve for comparison: where the sums of the loaded details
 * differ, an event is emitted to say that figures shown elsewhere may be outdated. The sheet
 * itself shows the loaded details and their sums, not the caller's totals.
 */
import {useState} from 'react'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {byCell, QuantityTable} from '@/component/quantities/quantity-grid'
import {useLoading} from '@/component/screens/screen/useLoading'
import {type AnswerOf, ProduceApi} from '@/core/api'
import {EventTypes, emitter} from '@/core/events'
import {container} from '@/core/inject'
import {sum} from '@/core/sum'
import {nameOfPlan} from '../plan-item/planRow'
import {NumberSheet, type PlanOfNumbers} from '../plan-summary/numberSheet'
import {TwoSums} from '../twoSums'
import type {FactoryProgress} from './planDetailStore'

type Props = {
  plan: PlanOfNumbers
  process: {processId: number; processName: string}
  factory: FactoryProgress
}

/** What one factory was given of a process, in which colours and sizes, and what of it has come back. */
export const showFinished = (shown: Props) =>
  openLayer(close => (
    <NumberSheet title="进度明细" about={nameOfPlan(shown.plan, shown.process.processName)} onClose={close}>
      <ProduceProgressFinishView {...shown} />
    </NumberSheet>
  ))

type Cell = {num: number; finishNum: number}

/**
 * Cells {num: 6, finishNum: 4} and {num: 5, finishNum: 0} give [11, 4]: sent first, finished
 * second, the order on which the comparison below relies.
 */
const sumsOf = (cells: Cell[]): [sent: number, finished: number] => [
  sum(cells.map(({num}) => num)),
  sum(cells.map(({finishNum}) => finishNum)),
]

function ProduceProgressFinishView({plan, process, factory}: Props) {
  const [data, setData] = useState<AnswerOf<ProduceApi['produceProgressFinishNum']>>()
  const {processingVuzavadId, processingVuzavadName, outNum, finishNum} = factory
  const {failure} = useLoading(async () => {
    const {data} = await container.resolve(ProduceApi).produceProgressFinishNum({
      producePlanId: plan.id,
      processVuzavadId: processingVuzavadId,
      matProductId: plan.productId,
      processId: process.processId,
    })
    // The sums are then compared as text: turning the pair into a string joins it with a comma, so
    // [11, 4] becomes '11,4' and is held against the same form of outNum and finishNum.
    setData(data)
    // Somebody else has sent out or received more: the screen behind loads anew.
    if (String(sumsOf(data.details)) !== `${outNum},${finishNum}`) emitter.emit(EventTypes.PerhapsOutdatedEvent)
  })
  // Until data is set there is nothing to tabulate, so a failure is shown if there is one.
  if (!data) return failure || null
  const {simpleProductInfo, details} = data
  return (
    <View style={{paddingHorizontal: r(12), gap: 12}}>
      <View style={{flexDirection: 'row', alignItems: 'center', gap: 12}}>
        <Txt size={15} bold style={{flex: 1}}>
          {processingVuzavadName}
        </Txt>
        <TwoSums title="下单/接收: " sums={sumsOf(details)} />
      </View>
      <QuantityTable style={simpleProductInfo} cells={byCell(details)} done={byCell(details, 'finishNum')} />
    </View>
  )
}
