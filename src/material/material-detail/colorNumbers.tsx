import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {openColorNumber} from '@/basedata/color-card'
import {type ColorNumber, hexColorOf} from '@/basedata/color-card/entries'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {Screen} from '@/component/basics/theme'
import {ChipSelectView} from '@/component/choosers/chip-select-view'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {useLoading} from '@/component/screens/screen/useLoading'
import {DictApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'

@store
export class ChooseColorNumStore {
  codeValue = ''
  selectIds: string[] = []
  colors: ColorNumber[] = []

  constructor(private dictApi: DictApi) {}

  open(codeValue: string, selectIds: string[]) {
    this.codeValue = codeValue
    this.selectIds = selectIds
  }
  async fetchColorCardDetail() {
    const {data} = await this.dictApi.fetchColorCardDetail({codeValue: this.codeValue, wrapper: 'true'})
    this.setColors((data?.details ?? []) as ColorNumber[])
  }
  private setColors(colors: ColorNumber[]) {
    this.colors = colors.filter(({flag}) => flag === 1)
  }
  toggleSelect(id: string) {
    this.selectIds = this.selectIds.includes(id) ? this.selectIds.filter(one => one !== id) : [...this.selectIds, id]
  }
  get chosen() {
    return this.colors.filter(({codeValue}) => this.selectIds.includes(String(codeValue)))
  }
}

type Props = {colorCardId: string; selectIds: string[]; close: (chosen?: ColorNumber[]) => void}

const Sheet = observer(({colorCardId, selectIds, close}: Props) => {
  const store = useLocalStore<ChooseColorNumStore>()
  useState(() => store.open(colorCardId, selectIds))
  const {failure} = useLoading(store.fetchColorCardDetail)
  const add = () =>
    openColorNumber({
      colorCardId,
      async confirmHandler(_swatch, {codeValue}) {
        store.toggleSelect(String(codeValue))
        await busy(store.fetchColorCardDetail)
      },
    })
  return (
    <View role="dialog" aria-label="选择色号" style={styles.sheet}>
      <SheetHeader title="选择色号" onClose={() => close()} />
      <ScrollView style={{flex: 1}} keyboardShouldPersistTaps="handled">
        {failure || (
          <ChipSelectView
            title="色号"
            source={store.colors.map(color => ({
              name: color.codeName,
              selected: store.selectIds.includes(String(color.codeValue)),
              swatch: hexColorOf(color),
            }))}
            onSelect={place => store.toggleSelect(String(store.colors[place]?.codeValue))}
            onAdd={add}
          />
        )}
      </ScrollView>
      <Footer>
        <PrimaryButton title="确认" onPress={() => close(store.chosen)} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

export const ChooseColorNumView = withLocalStore(Sheet, ChooseColorNumStore)

/** Asks for colour numbers of one card. */
export const chooseColorNumbers = (colorCardId: string, selectIds: string[]) =>
  openLayer<ColorNumber[]>(
    close => <ChooseColorNumView colorCardId={colorCardId} selectIds={selectIds} close={close} />,
    {maskClosable: true},
  )

const styles = StyleSheet.create({sheet: {...sheetFrame, height: Screen.height * 0.75}})
