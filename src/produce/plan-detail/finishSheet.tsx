import {useState} from 'react'
import {View} from 'react-native'
import {r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {byCell, QuantityTable} from '@/component/quantities/quantity-grid'
import {useLoading} from '@/component/screens/screen/useLoading'
import {ProduceApi} from '@/core/api'
import {container} from '@/core/inject'
import {sum} from '@/core/sum'
import {NumberSheet} from '../plan-summary/numberSheet'
import {TwoSums} from '../twoSums'
import type {FactoryProgress} from './planDetailStore'

type Props = {
  plan: {id: number; productId: number}
  process: {processId: number}
  factory: FactoryProgress
}

/** What one factory was given of a process, in which colours and sizes, and what of it has come back. */
export const showFinished = (shown: Props) =>
  openLayer(close => (
    <NumberSheet title="进度明细" onClose={close}>
      <ProduceProgressFinishView {...shown} />
    </NumberSheet>
  ))

function ProduceProgressFinishView({plan, process, factory}: Props) {
  const [data, setData] = useState<any>()
  const {processingVuzavadId, processingVuzavadName} = factory
  const {failure} = useLoading(async () => {
    const answer = await container.resolve(ProduceApi).produceProgressFinishNum({
      producePlanId: plan.id,
      processVuzavadId: processingVuzavadId,
      matProductId: plan.productId,
      processId: process.processId,
    })
    setData(answer.data)
  })
  if (!data) return failure || null
  const {simpleProductInfo, details} = data
  const sums = ['num', 'finishNum'].map(field => sum(details.map((cell: Record<string, number>) => cell[field]))) as [
    number,
    number,
  ]
  return (
    <View style={{paddingHorizontal: r(12), gap: 12}}>
      <View style={{flexDirection: 'row', alignItems: 'center', gap: 12}}>
        <Txt size={15} bold style={{flex: 1}}>
          {processingVuzavadName}
        </Txt>
        <TwoSums title="下单/接收: " sums={sums} />
      </View>
      <QuantityTable style={simpleProductInfo} cells={byCell(details)} done={byCell(details, 'finishNum')} />
    </View>
  )
}
