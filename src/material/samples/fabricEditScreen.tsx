/*
 * Shows one fabric in a sheet and hands it on when the user confirms. Nothing can be typed here,
 * so `confirmHandler` gets the very object that came in.
 */
import {StyleSheet, View} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Screen} from '@/component/basics/theme'
import {ModalManager} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {BizParamsStore} from '@/core/bizParamsStore'
import type {ImageUrlItem} from '@/core/doc/docSvc'
import {useGlobalData} from '@/core/inject'
import type {Numeric} from '@/core/numberUtil'
import {PictureLine} from '../picker/pictureLine'

/**
 * Any field may be missing: the texts are then shown empty, and the pictures are passed on as they
 * are.
 */
export type FabricInfo = {
  imageUrls?: ImageUrlItem[]
  code?: string
  name?: string
  unit?: string
  ingredient?: string
  price?: Numeric
}

type Props = {fabricInfo?: FabricInfo; confirmHandler?: (fabric: FabricInfo) => void}

/** Shows one fabric and has it confirmed: the content of a sheet. */
export function FabricEditScreen({fabricInfo = {}, confirmHandler}: Props) {
  const {mainMaterialName} = useGlobalData(BizParamsStore)
  // The defaults keep the word "undefined" out of the detail line, which is built as one text.
  // With only the unit 米 it reads 单位：米 成分： 单价：.
  const {imageUrls, code = '', name = '', unit = '', ingredient = '', price = ''} = fabricInfo
  // The handler runs before the sheet is hidden and isn't waited for. If it throws straight away,
  // the sheet stays open.
  function confirm() {
    confirmHandler?.(fabricInfo)
    ModalManager.hide()
  }
  return (
    <View role="dialog" style={styles.sheet}>
      <SheetHeader title={`编辑${mainMaterialName}信息`} />
      <View style={{flex: 1}}>
        <PictureLine
          pictures={imageUrls}
          title={code}
          details={[name, `单位：${unit} 成分：${ingredient} 单价：${price}`]}
        />
      </View>
      <Footer>
        <PrimaryButton title="确定" onPress={confirm} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
}

const styles = StyleSheet.create({sheet: {...sheetFrame, height: Screen.height - 181}})
