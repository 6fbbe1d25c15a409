import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {ScrollView, View} from 'react-native'
import {type ColorNumber, hexColorOf, openColorNumber} from '@/basedata'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {ChipSelectView} from '@/component/choosers/chip-select-view'
import {busy} from '@/component/dialogs/busy'
import {useLoading} from '@/component/screens/screen/useLoading'
import {DictApi} from '@/core/api'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {store} from '@/core/store'
import type {Color} from './materialDetailStore'

@store
export class ChooseColorNumStore {
  codeValue = ''
  selectIds: string[] = []
  /** All that the fabric has stay in sight until somebody takes them out. */
  private had: readonly Color[] = []
  private card: ColorNumber[] = []

  constructor(private dictApi: DictApi) {}

  open(codeValue: string, chosen: readonly Color[]) {
    this.codeValue = codeValue
    this.had = chosen
    this.selectIds = chosen.map(({id}) => id)
  }
  async fetchColorCardDetail() {
    const {data} = await this.dictApi.fetchColorCardDetail({codeValue: this.codeValue, wrapper: 'true'})
    this.setColors((data?.details ?? []) as ColorNumber[])
  }
  private setColors(colors: ColorNumber[]) {
    this.card = colors
  }
  get colors(): (Color & {code?: string; mark?: string})[] {
    const offered = this.card.filter(({flag}) => flag === 1)
    const ids = new Set(offered.map(({codeValue}) => codeValue))
    const disabled = new Set(this.card.map(({codeValue}) => codeValue))
    return [
      ...offered.map(color => ({
        id: color.codeValue,
        name: color.codeName,
        code: color.bizCode,
        hexColor: hexColorOf(color),
      })),
      ...this.had
        .filter(({id}) => !ids.has(id))
        .map(color => ({...color, mark: disabled.has(color.id) ? '停用' : '其他色卡'})),
    ]
  }
  toggleSelect(id: string) {
    this.selectIds = this.selectIds.includes(id) ? this.selectIds.filter(one => one !== id) : [...this.selectIds, id]
  }
  get chosen() {
    return this.colors
      .filter(({id}) => this.selectIds.includes(id))
      .map(({id, name, hexColor}) => ({id, name, hexColor}))
  }
}

type Props = {colorCardId: string; chosen: readonly Color[]; onChoose: (chosen: Color[]) => void}

const ColorNumbers = observer(({colorCardId, chosen, onChoose}: Props) => {
  const store = useLocalStore<ChooseColorNumStore>()
  useState(() => store.open(colorCardId, chosen))
  const {failure, isLoading} = useLoading(store.fetchColorCardDetail)
  const add = () =>
    openColorNumber({
      colorCardId,
      async confirmHandler(_swatch, {codeValue}) {
        store.toggleSelect(String(codeValue))
        await busy(store.fetchColorCardDetail)
      },
    })
  return (
    <View style={{flex: 1}}>
      <ScrollView style={{flex: 1}} keyboardShouldPersistTaps="handled">
        {failure || (
          <ChipSelectView
            title="色号"
            source={store.colors.map(color => ({
              name: color.name,
              code: color.code,
              mark: color.mark,
              selected: store.selectIds.includes(color.id),
              swatch: color.hexColor,
            }))}
            onSelect={place => store.toggleSelect(store.colors[place]?.id ?? '')}
            onAdd={isLoading ? undefined : add}
          />
        )}
      </ScrollView>
      <Footer>
        <PrimaryButton title="确认" onPress={() => onChoose(store.chosen)} containerStyle={{flex: 1}} />
      </Footer>
    </View>
  )
})

/** Colour numbers of one card; those that are chosen already may be of others. */
export const ChooseColorNumView = withLocalStore(ColorNumbers, ChooseColorNumStore)
