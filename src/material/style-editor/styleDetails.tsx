/*
 * Draws a stored style as a read-only card: pictures, facts, steps and, where there is one, the
 * process sheet. The data comes from the store, and the two actions, syncing the style and sharing
 * the sheet, run inside `busy`. Nothing here writes to the form's rows.
 */
import {observer} from 'mobx-react-lite'
import {ScrollView, StyleSheet} from 'react-native'
import {Card} from '@/component/basics/card'
import {DividerLineH} from '@/component/basics/divider-line'
import {StepChips} from '@/component/basics/step-chips'
import {DefaultTheme, r} from '@/component/basics/theme'
import {busy} from '@/component/dialogs/busy'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {ImageThumbView} from '@/component/pictures/image-thumb-view'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {yuan} from '@/core/numberUtil'
import {fileNameOf, shareFile} from '@/platform/share-file'
import {StyleFacts} from '../styleFacts'
import {processNames} from './moneyPanels'
import type {MatEditStore} from './styleStore'

const {colors, radius} = DefaultTheme

const spreadsheet = 'application/vnd.openxmlformats-officedocument.spreadsheetml.sheet'

/** What is stored of a style, above its materials. */
export const StyleDetails = observer(({store}: {store: MatEditStore}) => {
  // Two sources meet here: product and processesFlow are the record as it was read, while
  // imageUrls comes from the value of the form's imgIds row.
  const {product, processesFlow, imageUrls} = store
  if (!product) return null
  // Without captions the empty object lets the facts below come out undefined instead of throwing.
  // The process sheet appears twice: the product's own processSheetDocId decides whether its cell
  // is shown, and the caption of the same name is the url that gets shared.
  const {code, name, qzCaption = {}, processPrice, processSheetDocId} = product
  // Only undefined counts as no price and leaves out both value and colour; a price of 0 is still
  // formatted and coloured.
  const price = processPrice === undefined ? {} : {value: yuan(processPrice, '¥ '), color: colors.priceColor}
  /** Fetched each time: it is made from the style as it is then. */
  const shareSheet = () =>
    busy(() =>
      shareFile({
        url: qzCaption.processSheetDocId ?? '',
        name: fileNameOf(code || name, 'xlsx'),
        type: spreadsheet,
      }),
    )
  // Each thumbnail gets the whole list and its own place in it, so the third picture passes
  // showIndex 2.
  return (
    <Card>
      {imageUrls.length > 0 && (
        <ScrollView horizontal contentContainerStyle={styles.pictures}>
          {imageUrls.map((picture: ImageUrlItem, place: number) => (
            <ImageThumbView key={picture.fileid} url={imageUrls} showIndex={place} style={styles.picture} />
          ))}
        </ScrollView>
      )}
      <StyleFacts
        code={code}
        name={name}
        onSync={() => busy(store.syncSpuToHFN, {success: '操作成功!'})}
        tagged={[
          ['颜色', qzCaption.spec1Ids],
          ['尺码', qzCaption.spec2Ids],
          ['工序', <StepChips key="steps" steps={processNames(processesFlow?.processList ?? [])} />],
        ]}
        facts={[
          {title: '类别', value: qzCaption.classId},
          {title: '年份', value: product.year},
          {title: '季节', value: qzCaption.season},
          {title: '执行标准', value: qzCaption.execStdId},
          {title: '加工价', ...price},
          {title: '安全类别', value: qzCaption.securityCatId},
          {title: '备注', value: product.remark},
        ]}
      />
      {!!processSheetDocId && (
        <>
          <DividerLineH style={{marginLeft: r(12)}} />
          <FormEditCell title="工艺单" value="预览" onValueClick={shareSheet} />
        </>
      )}
    </Card>
  )
})

const styles = StyleSheet.create({
  pictures: {gap: 8, paddingHorizontal: r(12), paddingTop: 12},
  picture: {width: 100, height: 100, borderRadius: radius.radiusXs},
})
