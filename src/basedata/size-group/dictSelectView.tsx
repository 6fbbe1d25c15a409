import {observer} from 'mobx-react-lite'
import {useRef, useState} from 'react'
import {View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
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
  /** Has the user make an entry that is missing, and tells its id. */
  onAdd?: (chooseAdded: (id: string) => void) => void
}

const isSame = (a: DictEntry, b: DictEntry) => String(a.codeValue) === String(b.codeValue)

/** Entries of a code table, chosen one by one in an order of the user's own. */
export const DictSelectView = observer(({typeId, title, selectedItems, onChange, onAdd}: Props) => {
  const [all, setAll] = useState<DictEntry[]>([])
  const added = useRef<string>(undefined)
  const {reload, failure, isLoading} = useLoading(async () => {
    const {data} = await new DictApi().fetchDictList({typeId, pageSize: 0, flag: 1})
    const rows = data?.rows ?? []
    setAll(rows)
    const entry = rows.find(({id}: {id: number}) => String(id) === added.current)
    if (!entry) return
    added.current = undefined
    choose(entry)
  })

  function choose({codeValue, codeName}: DictEntry) {
    if (!selectedItems.some(other => isSame({codeValue}, other))) onChange([...selectedItems, {codeValue, codeName}])
  }
  function chooseAdded(id: string) {
    added.current = id
    reload()
  }

  const tileOf = ({codeValue, codeName}: DictEntry) => ({key: codeValue, name: codeName})
  if (failure) return <View style={{height: 320}}>{failure}</View>
  return (
    <>
      <TileSection
        title={`已选${title}`}
        hint={`请选择${title}`}
        minHeight={tileRowHeight}
        tiles={selectedItems.map(item => ({
          ...tileOf(item),
          onRemove: () => onChange(selectedItems.filter(other => !isSame(item, other))),
        }))}
      />
      <TileSection
        title={`所有${title}`}
        right={onAdd && <TextButton title={`新增${title}`} onPress={() => onAdd(chooseAdded)} />}
        hint={isLoading ? '' : '暂无数据'}
        tiles={all.map(item => ({...tileOf(item), onPress: () => choose(item)}))}
      />
    </>
  )
})
