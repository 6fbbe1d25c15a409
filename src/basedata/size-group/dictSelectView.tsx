import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {View} from 'react-native'
import {Card} from '@/component/card'
import {useLoading} from '@/component/screen/useLoading'
import {r} from '@/component/theme'
import {type Tile, TileGrid} from '@/component/tile-grid'
import {Txt} from '@/component/txt'
import {DictApi} from '@/core/api'
import type {DictCodes} from '@/core/enums'
import type {DictEntry} from './sizeGroupStores'

type Props = {
  typeId: DictCodes
  /** What the entries are. */
  title: string
  selectedItems: DictEntry[]
  /** Given the whole new choice. */
  onChange: (items: DictEntry[]) => void
}

/** Entries of a code table, chosen one by one in an order of the user's own. */
export const DictSelectView = observer(({typeId, title, selectedItems, onChange}: Props) => {
  const [all, setAll] = useState<DictEntry[]>([])
  const {failure} = useLoading(async () => {
    const {data} = await new DictApi().fetchDictList({typeId, pageSize: 0, flag: 1})
    setAll(data.rows ?? [])
  })

  const others = ({codeValue}: DictEntry) => selectedItems.filter(item => String(item.codeValue) !== String(codeValue))
  const tileOf = ({codeValue, codeName}: DictEntry) => ({key: codeValue, name: codeName})
  if (failure) return <View style={{height: 320}}>{failure}</View>
  return (
    <>
      <Section
        title={`已选${title}`}
        tiles={selectedItems.map(item => ({...tileOf(item), onRemove: () => onChange(others(item))}))}
      />
      <Section
        title={`所有${title}`}
        tiles={all.map(item => ({
          ...tileOf(item),
          onPress() {
            const isNew = others(item).length === selectedItems.length
            if (isNew) onChange([...selectedItems, {codeValue: item.codeValue, codeName: item.codeName}])
          },
        }))}
      />
    </>
  )
})

const Section = ({title, tiles}: {title: string; tiles: Tile[]}) => (
  <Card>
    <View role="group" aria-label={title} style={{padding: r(12), paddingBottom: 2}}>
      <Txt size={15} bold role="heading" style={{marginBottom: 12}}>
        {title}
      </Txt>
      <TileGrid tiles={tiles} />
    </View>
  </Card>
)
