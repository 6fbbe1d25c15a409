import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'

const {colors} = DefaultTheme

type Amount = number | string | undefined

type Props = {
  product: {code?: string; name?: string; imageUrls?: ImageUrlItem[]}
  summary?: {plannedNum: Amount; deliveryNum: Amount; restNum: Amount}
  /** The trigger of the operations, at the right. */
  menu?: ReactNode
}

/** A style in short: picture, code, name, and how much of it is ordered, stocked in and still to come. */
export const ProductionPlanItemSummaryView = ({product: {code, name, imageUrls}, summary, menu}: Props) => (
  <View>
    <View style={{flexDirection: 'row', alignItems: 'center'}}>
      <ImageThumbView url={imageUrls} style={styles.picture} />
      <View style={{flex: 1, marginLeft: 10}}>
        <Txt size={15} bold numberOfLines={1}>
          {code}
        </Txt>
        <Txt size={12} numberOfLines={1} color={colors.secondaryInfoColor}>
          {name}
        </Txt>
      </View>
      {menu}
    </View>
    {summary && (
      <View style={{flexDirection: 'row', marginTop: 8}}>
        {(['plannedNum', 'deliveryNum', 'restNum'] as const).map((key, place) => (
          <Txt key={key} size={12} color={colors.secondaryInfoColor}>
            {place > 0 && ' / '}
            {['下单', '入库', '待入'][place]}{' '}
            <Txt size={14} bold figures>
              {summary[key] || 0}
            </Txt>
          </Txt>
        ))}
      </View>
    )}
  </View>
)

const styles = StyleSheet.create({picture: {width: 40, height: 40, borderRadius: 6}})
