import {StyleSheet, View} from 'react-native'
import {Swatch} from '@/component/basics/swatch'
import {Chip} from '@/component/basics/tag'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {CodedPicture} from '@/component/pictures/coded-picture'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import {DocSvc} from '@/core/doc/docSvc'
import {MaterialType} from '@/core/enums'
import {useGlobalData} from '@/core/inject'
import {yuan} from '@/core/numberUtil'
import type {Listed} from '../kinds'
import type {FabricPurchaseListStore} from './purchaseListStore'

const {colors} = DefaultTheme

/** The style that something was bought for. */
export const StylePicture = ({bill}: {bill: Listed}) => (
  <View style={{marginTop: 8}}>
    <CodedPicture
      code={bill.productCode}
      imageUrls={useGlobalData(DocSvc).getImageUrlsByArr(bill.qzDocCaptions?.productImgIds)}
    />
  </View>
)

/** One material of one purchase-in. */
export function LineCard({line, store}: {line: Listed; store: FabricPurchaseListStore}) {
  const isFabric = store.document.materialType === MaterialType.Fabric
  const kind = isFabric ? 'fabric' : 'accessories'
  const {qzCaption = {}} = line
  return (
    <View style={{gap: 8, paddingVertical: 4}}>
      <Txt size={15} bold>
        {`${line[`${kind}Code`] ?? ''}|   ${line[`${kind}Name`] ?? ''}`}
      </Txt>
      <View style={{flexDirection: 'row', gap: 12}}>
        <ImageThumbView
          url={useGlobalData(DocSvc).getImageUrlsByArr(line.qzDocCaptions?.[`${kind}ImgIds`])}
          style={styles.picture}
        />
        <View style={{flex: 1, gap: 4}}>
          <Txt size={13} color={colors.secondaryInfoColor} numberOfLines={2}>
            {qzCaption.providerId}
          </Txt>
          <View style={styles.specs}>
            {isFabric ? (
              <>
                <Swatch color={qzCaption.colorNumHex} size={12} />
                {!!qzCaption.colorId && <Chip text={qzCaption.colorId} />}
              </>
            ) : (
              [qzCaption.spec2Id, qzCaption.spec1Id].map((spec, place) => spec && <Chip key={place} text={spec} />)
            )}
          </View>
          {store.enableBatchNo && <Txt size={13}>批号: {line.batchNo}</Txt>}
          <Txt size={13} color={colors.secondaryInfoColor}>
            入库数/金额{' '}
            <Txt size={14} bold figures>
              {`${line.num}${line.stockUnitName ?? ''} / ${yuan(line.total)}`}
            </Txt>
          </Txt>
        </View>
      </View>
    </View>
  )
}

const styles = StyleSheet.create({
  picture: {width: 72, height: 72, borderRadius: 4},
  specs: {flexDirection: 'row', alignItems: 'center', flexWrap: 'wrap', gap: 6},
})
