/*
 * Two controls that drive the same `BatchStore`. `BatchMenu` begins a batch with the place of the
 * tapped operation, or ends it; `BatchBar` ticks all records and runs the operation on the ticked
 * ones. Neither keeps state of its own: after a successful run the store clears the ticks and
 * leaves the batch, and both follow.
 */
import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {observer} from 'mobx-react-lite'
import {Pressable, StyleSheet} from 'react-native'
import {TickCircle} from '@/component/basics/check-box'
import {PrimaryButton} from '@/component/basics/primary-button'
import {TextButton} from '@/component/basics/text-button'
import {Txt} from '@/component/basics/txt'
import {DropDownList} from '@/component/choosers/drop-down-list'
import {alert} from '@/component/dialogs/alert'
import {busy, ifSure} from '@/component/dialogs/busy'
import {type BatchStore, batchOperations} from './batchStore'

type Props = {store: BatchStore<any>}

/** At the header's right: begins a batch, and leaves it. */
export const BatchMenu = observer(({store, canDisable}: Props & {canDisable: boolean}) =>
  store.isBatchOper ? (
    <TextButton title="取消" onPress={() => busy(store.endBatch, {quiet: true})} />
  ) : canDisable ? (
    <DropDownList
      source={Ellipsis}
      items={batchOperations.map(operation => ({title: `批量${operation}`}))}
      onItemClickAtIndex={store.beginBatch}
    />
  ) : null,
)

/** At the foot while records are ticked. `noun` is what they are, with their measure word: "个款式". */
export const BatchBar = observer(({store, noun, measure = ''}: Props & {noun: string; measure?: string}) => {
  const {operation, selectIds, isCheckedAll} = store
  async function run() {
    if (!selectIds.length) return alert(`清先选择需要批量【${operation}】的${noun}`)
    const isDisabling = operation === batchOperations[0]
    // Only disabling asks for a loss, and only where the store defines `lossBy`. Otherwise an
    // empty text in the same shape passes the next check.
    const loss = isDisabling && store.lossBy ? await busy(async () => store.lossBy?.(selectIds)) : {value: ''}
    // Without an answer about the loss the user would be confirming blindly, so the question isn't
    // asked.
    if (!loss) return
    const question = `是否批量【${operation}】选中的${selectIds.length}${measure}${noun}`
    // An empty loss is filtered out, which avoids a blank line above the question. Example:
    // enabling three records with the noun 款式 and the measure 个 asks 是否批量【启用】选中的3个款式.
    await ifSure([loss.value, question].filter(Boolean).join('\n'), store.batchToggleStatus)
  }
  return (
    <>
      <Pressable role="checkbox" aria-checked={isCheckedAll} onPress={store.checkAll} style={styles.all}>
        <TickCircle isTicked={isCheckedAll} />
        <Txt>全选</Txt>
        <Txt size={13} figures>
          已选：{selectIds.length}款
        </Txt>
      </Pressable>
      <PrimaryButton title={operation} onPress={run} containerStyle={{width: 108}} />
    </>
  )
})

const styles = StyleSheet.create({all: {flex: 1, height: 44, flexDirection: 'row', alignItems: 'center', gap: 8}})
