import {observer} from 'mobx-react-lite'
import {useState} from 'react'
import {ScrollView, StyleSheet, View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {r} from '@/component/basics/theme'
import {TileGrid} from '@/component/choosers/tile-grid'
import {busy} from '@/component/dialogs/busy'
import {enterName} from '@/component/dialogs/name-sheet'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'
import {useLoading} from '@/component/screens/screen/useLoading'
import {DictCodes} from '@/core/enums'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {CodeTableStore, type Entry} from '@/material'

type Props = {onSelectItem: (reason?: Entry) => void}

const Sheet = observer(({onSelectItem}: Props) => {
  const store = useLocalStore<CodeTableStore>()
  useState(() => store.setTable(DictCodes.InvInOutReason))
  const {failure, isLoading} = useLoading(store.fetchData)
  const [isEdit, setIsEdit] = useState(false)
  async function add() {
    const added = await enterName({title: '新增原因', noun: '原因', missing: '请输入原因', save: store.add})
    if (added) onSelectItem(added.value)
  }
  const tiles = store.source.map(reason => ({
    key: reason.id,
    name: reason.codeName,
    onPress: () => onSelectItem(reason),
    onRemove: isEdit ? () => busy(() => store.disable(reason)) : undefined,
  }))
  return (
    <View role="dialog" aria-label="出库原因" style={styles.sheet}>
      <SheetHeader
        title="出库原因"
        leftItem={<TextButton title={isEdit ? '取消' : '编辑'} onPress={() => setIsEdit(!isEdit)} />}
        onClose={() => onSelectItem()}
      />
      {failure || (
        <ScrollView contentContainerStyle={styles.content}>
          {!isLoading && <TileGrid tiles={[...tiles, {key: 'add', adds: '新增原因', onPress: add}]} />}
        </ScrollView>
      )}
    </View>
  )
})

export const InvInOutReasonSheet = withLocalStore(Sheet, CodeTableStore)

/** Why goods come or go. Whoever is asked can add a reason, and take away what nobody needs. */
export const pickReason = () => openLayer<Entry>(close => <InvInOutReasonSheet onSelectItem={close} />)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, minHeight: 240},
  content: {paddingHorizontal: r(12), paddingTop: 14, paddingBottom: 24},
})
