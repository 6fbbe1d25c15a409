/*
 * Lets the user pick one colour number of a fabric from a grid of tiles, or add another. A tapped
 * tile goes through `close` to the caller of `chooseColorNumber`. An added number goes another
 * way: into the sheet's own list, and to the caller through `addHandler`.
 */
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {openColorNumber} from '@/basedata'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {r, Screen} from '@/component/basics/theme'
import {TileGrid} from '@/component/choosers/tile-grid'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import type {Id} from '@/core/material/record'
import {type ColorNumChoice, withNumber} from './matrixStore'

type Given = {
  fabricId: string
  colorCardId?: Id
  source?: readonly ColorNumChoice[]
  /** Told of one that the fabric comes in from now on. */
  addHandler: (number: ColorNumChoice) => void
}

function FabricColorNumSheet({
  fabricId,
  colorCardId,
  close,
  ...given
}: Given & {close: (chosen?: ColorNumChoice) => void}) {
  // Read from `given` on the first render only: a `source` that changes later doesn't reach an
  // open sheet.
  const [source, setSource] = useState(given.source ?? [])
  const add = () =>
    openColorNumber({
      fabricId,
      colorCardId,
      confirmHandler(hexColor, {codeValue, codeName}) {
        const number = {colorId: codeValue, name: codeName, hexColor}
        // Starts from the latest list, not the one rendered when the button was pressed, as other
        // numbers may have come since.
        setSource(before => withNumber(before, number))
        // Adding chooses nothing: the new tile still has to be tapped, so the caller can be told
        // of a number and yet get undefined.
        given.addHandler(number)
      },
    })
  return (
    <View role="dialog" aria-label="选择色号" style={styles.sheet}>
      <SheetHeader title="选择色号" onClose={close} />
      <ScrollView style={{flex: 1}} contentContainerStyle={styles.numbers}>
        <TileGrid
          tiles={source.map(number => ({
            key: number.colorId,
            name: number.name,
            swatch: number.hexColor,
            onPress: () => close(number),
          }))}
        />
      </ScrollView>
      <Footer>
        <PrimaryButton plain title="新增" onPress={add} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
}

/** Asks for one of a fabric's colour numbers. Undefined where the sheet is closed. */
export const chooseColorNumber = (given: Given) =>
  openLayer<ColorNumChoice>(close => <FabricColorNumSheet {...given} close={close} />, {maskClosable: false})

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height * 0.6},
  numbers: {paddingHorizontal: r(12), paddingTop: 14},
})
