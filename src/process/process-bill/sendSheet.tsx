/*
 * Builds the sheet that sends a process out to one or several factories or workers.
 * ProcessOutSourceStore holds an item for each of them, and the cards change it through the store.
 * A bill that is in use shows its quantities as a plain table and keeps its processor, while a new
 * one can get further items. After saving, sharing and printing follow if the answer names exactly
 * one bill.
 */
import Trash2 from 'lucide-react-native/icons/trash-2'
import {observer} from 'mobx-react-lite'
import {Keyboard, View} from 'react-native'
import {Card} from '@/component/basics/card'
import {DashedButton} from '@/component/basics/dashed-button'
import {IconButton} from '@/component/basics/icon-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {alertConfirm} from '@/component/dialogs/alert'
import {FormEditCell} from '@/component/forms/form-edit-cell'
import {Filled, QuantityGrid, QuantityTable} from '@/component/quantities/quantity-grid'
import {type Id, untilDone} from '@/component/screens/edit-screen'
import {editSheet} from '@/component/screens/edit-sheet'
import type {At} from '@/component/screens/screen'
import {questionAbout} from '@/core/doubts'
import {pickProcessor} from '@/partner'
import {shareOutBill} from '@/share/outBill'
import {askOutBillPrint, printConfigId} from '../printing'
import {type OutSourceItem, ProcessOutSourceStore} from './sendStore'
import type {WorkParams, WorkSaved} from './work'

type SendAt = At<ProcessOutSourceStore, WorkParams>

/**
 * Leaving the picker without a choice changes nothing. The store sets the processor before it asks
 * for his last price, so he stays chosen even if that request fails.
 */
async function choose({store, params}: SendAt, item: OutSourceItem) {
  Keyboard.dismiss()
  const processId = String(store.work.processId ?? '')
  const processor = await pickProcessor({processItem: params.processItem, processId})
  // The price stays as it is where the last one can't be read.
  if (processor) await store.chooseProcessor(item, processor).catch(error => qxlog(`last price: ${error}`))
}

/**
 * An item without quantities goes at once; one with some is asked about by the name of its
 * processor.
 */
async function remove({store}: SendAt, item: OutSourceItem) {
  Keyboard.dismiss()
  const about = item.processVuzavad?.vuzavadName
  if (!item.quantities.total || (await alertConfirm('确认删除吗?', undefined, undefined, {about})))
    store.removeOutSourceItem(item)
}

/**
 * The first item gets no delete button. So one is left at all times, and the store can take its
 * price and names from it.
 */
type ItemProps = {at: SendAt; item: OutSourceItem; isFirst: boolean}

/** One factory or worker, and what he gets. */
const Item = observer(({at, item, isFirst}: ItemProps) => (
  <Card>
    <View style={{flexDirection: 'row', alignItems: 'center'}}>
      <View style={{flex: 1}}>
        <FormEditCell
          title="加工厂/工人"
          isRequired={!at.store.isUsed}
          value={item.processVuzavad?.vuzavadName}
          placeholder="选择加工厂/工人"
          valueTextStlye={{fontWeight: '600'}}
          onValueClick={at.store.isUsed ? undefined : () => choose(at, item)}
        />
      </View>
      {!isFirst && (
        <IconButton icon={Trash2} label="删除" color={DefaultTheme.colors.redColor} onPress={() => remove(at, item)} />
      )}
    </View>
    <View style={{paddingHorizontal: r(12), paddingBottom: 12}}>
      {at.store.isUsed ? (
        <QuantityTable style={item.quantities.style} cells={item.quantities.cells} />
      ) : (
        <QuantityGrid quantities={item.quantities} title="生产数量" clear="全部清空" />
      )}
    </View>
  </Card>
))

/**
 * addOutSourceItem is handed over without its store, so it has to be bound to it. Keys come from
 * the item, not from its place, so the cards keep their state when one between them is removed.
 */
const Items = observer(({at}: {at: SendAt}) => {
  const {outsourceItems, isNew, addOutSourceItem} = at.store
  return (
    <>
      {outsourceItems.map((item, place) => (
        <Item key={item.key} at={at} item={item} isFirst={!place} />
      ))}
      {isNew && (
        <Card>
          <DashedButton hasPlus title="继续外发" onPress={addOutSourceItem} />
        </Card>
      )}
    </>
  )
})

/** Nothing where several bills came of it. */
const savedId = ({data}: {data: {rows?: Id[]}}) => (data.rows?.length === 1 ? data.rows[0] : undefined)

/**
 * Sharing is finished before the print question comes, so the two don't overlap. Without a single
 * id neither happens.
 */
async function handOut(answer: any, isShared: boolean) {
  const id = savedId(answer)
  if (!id) return
  if (isShared) await untilDone(() => shareOutBill(id))
  // No question where no printer is set up; otherwise the answer is the printing itself, still to
  // be run.
  const print = printConfigId() && (await askOutBillPrint(id, '是否打印工序外发单？'))
  if (print) await untilDone(print)
}

/**
 * The result has no next step, so whoever opened the sheet isn't led on after sending.
 */
export const sendOut = editSheet<ProcessOutSourceStore, WorkSaved, WorkParams>(ProcessOutSourceStore, {
  title: '外发单',
  maskClosable: false,
  setUp: ({store, params}) => store.setWork(params),
  below: at => <Items at={at} />,
  // A bill in use can't change its quantities, so there is nothing to weigh against what is
  // available.
  sums: ({store}) => !store.isUsed && <Sum store={store} />,
  question({store}) {
    // A bill in use is saved without a question unless the factory has signed it. Otherwise the
    // doubt about quantities is put first, and the plain question serves where there is none.
    const {isUsed, isSigned, tooMuch} = store
    if (isUsed && !isSigned) return ''
    // A new bill gives "确认外发吗？"; one that is signed and in use gives the warning about the
    // signature and then "确认保存吗？".
    const question = `${isSigned ? '加工厂已签名，修改后要重新签名。' : ''}确认${isUsed ? '保存' : '外发'}吗？`
    return questionAbout([tooMuch], question) || question
  },
  // The number covers the items together: 30 for one and 20 for another show 50.
  save: ({store}) => (store.isUsed ? '保存' : `确认外发（${store.totalNum}）`),
  saved: '操作成功!',
  result: answer => ({id: savedId(answer)}),
  after: answer => handOut(answer, false),
  otherSave: {
    title: '外发并分享',
    // Several items make several bills, and handOut would then have no single id to share.
    disabled: ({store}) => store.outsourceItems.length > 1,
    after: answer => handOut(answer, true),
  },
})

/**
 * Sets what the items take together against what can be sent out.
 */
const Sum = observer(({store}: {store: ProcessOutSourceStore}) => (
  <Filled title="可外发" awaited={store.available} filled={store.outsourceItems.map(({quantities}) => quantities)} />
))
