import {useEffect, useRef, useState} from 'react'
import {StyleSheet, type TextInputInstance, View} from 'react-native'
import {PrimaryButton} from '@/component/basics/primary-button'
import {r} from '@/component/basics/theme'
import {alert, alertConfirm} from '@/component/dialogs/alert'
import {busy} from '@/component/dialogs/busy'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetField, sheetFrame} from '@/component/dialogs/sheet-header'
import {Input} from '@/component/forms/input'
import {ProduceApi} from '@/core/api'
import {questionAbout} from '@/core/doubts'
import {useLocalStore, withLocalStore} from '@/core/inject'
import {numberUtil} from '@/core/numberUtil'
import {type QXError, refusalOf} from '@/core/request/errors'
import {SaveKey} from '@/core/saveKey'
import {store} from '@/core/store'
import {piecesProblem, plainNumber} from '@/core/typedNumber'
import {farTooMuch} from '../cutSheet'

@store
export class CroppingRecordNumEditStore {
  private saveKey = new SaveKey()
  /** What the bundle has by now: somebody else has counted it, or an answer was lost. */
  private newest?: number

  constructor(private produceApi: ProduceApi) {}

  /** Pressed again after a lost answer it counts once. Fails where another count stands there than was `seen`. */
  async modifyCroppingRecordNum(id: string, num: string, seen?: unknown) {
    try {
      await this.saveKey.send({
        content: () => ({id, num, seen: this.newest ?? seen}),
        post: (content, hashKey) => this.produceApi.updateCutSheetRecordNum({...content, hashKey}),
        change: ({data}) => this.hear(data),
      })
    } catch (error) {
      if (refusalOf(error) === 'stale') this.hear((error as QXError).data as {newest: number})
      throw error
    }
  }
  private hear({newest}: {newest: number}) {
    this.newest = newest
  }
  /** What is asked before so many pieces are saved, if anything. */
  async questionAbout({plan, num: seen}: Counted, num: string) {
    const before = this.newest ?? seen
    if (!plan || Number(num) <= Number(before)) return ''
    const {data} = await this.produceApi.cutSheetByProducePlan({planId: plan.id})
    const cell = data.details.find(({spec1Id, spec2Id}) => spec1Id === plan.spec1Id && spec2Id === plan.spec2Id)
    const cut = numberUtil.minus(cell?.croppedNum, Number(before))
    const counted = {name: plan.cellName, num: Number(num), ordered: Number(cell?.num ?? 0), cut}
    return questionAbout([farTooMuch([counted])], '确认保存吗？')
  }
}

type Counted = {
  id: unknown
  num?: unknown
  packageNo: string
  /** For which plan, and as what, it was cut. */
  plan?: {id: unknown; spec1Id: unknown; spec2Id: unknown; cellName: string}
}

type Props = {
  croppingRecordItem: Counted
  /** Takes what was typed, in place of the server. */
  saveHandler?: (num: string) => void
  /** Told of the count that the server has saved. */
  completionHandler?: (num: string) => void
  onClose?: () => void
}

/** Asks how many pieces a bundle has, or how many of them are defective. */
export const CroppingRecordNumEditView = withLocalStore((props: Props) => {
  const {croppingRecordItem, saveHandler, completionHandler, onClose} = props
  const {id, packageNo, num = ''} = croppingRecordItem
  const store = useLocalStore<CroppingRecordNumEditStore>()
  const [text, setText] = useState(String(num))
  const field = useRef<TextInputInstance>(null)
  useEffect(() => {
    // Together with the sheet's way in, the keyboard's would stutter.
    const timer = setTimeout(() => field.current?.focus(), 300)
    return () => clearTimeout(timer)
  }, [])
  async function confirm() {
    if (saveHandler) return saveHandler(text)
    const num = plainNumber(text)
    const problem = num ? piecesProblem(text) : '请输入正确的数量'
    if (problem || !num) return alert(problem)
    if (
      num === '0' &&
      !(await alertConfirm('数量为0，这一包将作废。确认作废吗?', undefined, undefined, {about: packageNo}))
    )
      return
    const question = await busy(() => store.questionAbout(croppingRecordItem, num))
    if (!question || (question.value && !(await alertConfirm(question.value)))) return
    const save = () => store.modifyCroppingRecordNum(String(id), num, croppingRecordItem.num)
    if (!(await busy(save, {success: '修改成功!', closes: true}))) return
    completionHandler?.(num)
    onClose?.()
  }
  return (
    <View role="dialog" aria-label={packageNo} style={styles.sheet}>
      <SheetHeader title={packageNo} onClose={onClose} />
      <Input
        ref={field}
        aria-label="数量"
        placeholder="请输入"
        keyboardType="numeric"
        selectTextOnFocus
        value={text}
        onChangeText={setText}
        onSubmitEditing={confirm}
        style={styles.field}
      />
      <PrimaryButton title="确认" onPress={confirm} containerStyle={{marginTop: 28, marginHorizontal: r(12)}} />
    </View>
  )
}, CroppingRecordNumEditStore)

/** Answers what was typed for a bundle, or undefined where the user closes the sheet. */
export const enterCount = (croppingRecordItem: Counted) =>
  openLayer<string>(close => (
    <CroppingRecordNumEditView croppingRecordItem={croppingRecordItem} saveHandler={close} onClose={close} />
  ))

/** Saves how many pieces a bundle has after all; 0 makes it void. Answers the count, or undefined where nothing was saved. */
export const changeCount = (croppingRecordItem: Counted) =>
  openLayer<string>(close => (
    <CroppingRecordNumEditView croppingRecordItem={croppingRecordItem} completionHandler={close} onClose={close} />
  ))

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: 200},
  field: {...sheetField, marginTop: 16, marginHorizontal: r(12)},
})
