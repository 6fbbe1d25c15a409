import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {View} from 'react-native'
import {tileRowHeight} from '@/component/choosers/tile-grid'
import {TileSection} from '@/component/choosers/tile-section'
import {useLoading} from '@/component/screens/screen/useLoading'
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

const isSame = (a: DictEntry, b: DictEntry) => String(a.codeValue) === String(b.codeValue)

/** Entries of a code table, chosen one by one in an order of the user's own. */
export const DictSelectView = observer(({typeId, title, selectedItems, onChange}: Props) => {
  const [all, setAll] = useState<DictEntry[]>([])
  const {failure, isLoading} = useLoading(async () => {
    const {data} = await new DictApi().fetchDictList({typeId, pageSize: 0, flag: 1})
    setAll(data?.rows ?? [])
  })

  const tileOf = ({codeValue, codeName}: DictEntry) => ({key: codeValue, name: codeName})
  if (failure) return <View style={{height: 320}}>{failure}</View>
  return (
    <>
      <TileSection
        title={`已选${title}`}
        hint={`请选择${title}`}
        minHeight={2 * tileRowHeight}
        tiles={selectedItems.map(item => ({
          ...tileOf(item),
          onRemove: () => onChange(selectedItems.filter(other => !isSame(item, other))),
        }))}
      />
      <TileSection
        title={`所有${title}`}
        hint={isLoading ? '' : '暂无数据'}
        tiles={all.map(item => ({
          ...tileOf(item),
          onPress() {
            if (selectedItems.some(other => isSame(item, other))) return
            onChange([...selectedItems, {codeValue: item.codeValue, codeName: item.codeName}])
          },
        }))}
      />
    </>
  )
})
