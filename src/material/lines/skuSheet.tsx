import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {alert} from '@/component/dialogs/alert'
import {messageOf} from '@/component/dialogs/busy'
import {type LayerOptions, openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {Toast} from '@/component/dialogs/toast'
import {SearchBar} from '@/component/lists/search-bar'
import {useSheetGuard} from '@/component/screens/leave-guard'
import {useLoading} from '@/component/screens/screen/useLoading'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData, useLocalStore, withLocalStore} from '@/core/inject'
import type {MaterialSkuLine} from '@/core/material/skuLine'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {MaterialHeading} from '../materialHeading'
import {AirGapField} from './airGapField'
import {nameOfSku} from './materialLines'
import {MaterialLineTable} from './materialLineTable'
import {unitIn} from './purposes'
import {MaterialSkuSheetStore, type SkuSheetParams} from './skuSheetStore'

const {colors} = DefaultTheme

type Props = {params: SkuSheetParams; close: (lines?: MaterialSkuLine[]) => void}

const Sheet = observer(({params, close}: Props) => {
  const store = useLocalStore<MaterialSkuSheetStore>()
  const {materialName} = useGlobalData(BizParamsStore)
  useState(() => store.setUp(params))
  const {failure, isLoading} = useLoading(async () => {
    if (!params.line) await store.fetchData()
  })
  useSheetGuard({hasChanged: store.lines.edits > 0})
  const {isFabric, lines, material} = store

  async function take() {
    try {
      const taken = store.take()
      Toast.show('添加成功')
      close(taken)
    } catch (error) {
      await alert(messageOf(error))
    }
  }
  return (
    <View role="dialog" style={styles.sheet}>
      <SheetHeader title={`添加${materialName(params.materialType)}`} onClose={close} />
      {failure || (
        <>
          {material && (
            <MaterialHeading {...material}>
              {store.showAirGap ? (
                <AirGapField text={store.airGap} onChangeText={store.setAirGap} />
              ) : (
                // Where two units meet, each column names its own.
                !material.units.isConverted &&
                !!material.stockUnitName && <Txt size={12}>单位：{material.stockUnitName}</Txt>
              )}
            </MaterialHeading>
          )}
          {!!params.taken?.length && (
            <Txt size={12} figures style={styles.taken}>
              已有{' '}
              {params.taken.map(line => `${nameOfSku(line)} ${line.num}${line[unitIn(params.purpose)]}`).join('、')}
              ，这里填要增加的数量
            </Txt>
          )}
          <SearchBar
            filterHidden
            value={store.searchToken}
            placeholder={isFabric ? '请输入色号' : '请输入颜色或规格'}
            onChangeText={store.setSearchToken}
          />
          <KeyboardScroll style={{flex: 1}} bottomOffset={16} keyboardShouldPersistTaps="handled">
            {material ? (
              <MaterialLineTable
                lines={lines}
                rows={store.shown}
                columns={store.columns}
                materialType={params.materialType}
                canReturn={params.canReturn}
                hasBatches={store.batches === 'typed' && !params.line}
                hasStockedBatches={store.batches === 'stocked'}
              />
            ) : (
              !isLoading && (
                <Txt style={styles.nothing}>这个物料还没有{isFabric ? '色号' : '颜色规格'}，请先到物料详情中添加</Txt>
              )
            )}
          </KeyboardScroll>
        </>
      )}
      <Footer>
        <PrimaryButton title="添加" disabled={!material} onPress={take} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

const MaterialSkuSheet = withLocalStore(Sheet, MaterialSkuSheetStore)

/**
 * Asks for quantities of one material, by colour number or by measure and colour: answers the lines that say
 * something, as copies, and nothing where the sheet is closed without them.
 */
export const pickMaterialLines = (params: SkuSheetParams, options?: LayerOptions) =>
  openLayer<MaterialSkuLine[]>(close => <MaterialSkuSheet params={params} close={close} />, options)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.8},
  taken: {paddingHorizontal: r(12), paddingBottom: 4, color: colors.priceColor},
  nothing: {padding: 24, textAlign: 'center', color: colors.tertiaryInfoColor},
})
