import {observable, reaction, runInAction} from 'mobx'
import type {ComponentType, RefObject} from 'react'
import {Platform, type ViewInstance} from 'react-native'
import {layers} from '@/component/dialogs/overlay/layers'
import {Toast} from '@/component/dialogs/toast'
import {plainSigns} from '@/core/typedSigns'
import {onBack} from '@/platform/back'
import {keyOf, type PadKey} from './keys'

export type PadProps = {
  decimals: boolean
  /** Whether one quantity may be given to the whole row. */
  canFillRow: boolean
}

/** Who is written to: one grid at a time. */
export type Typist = PadProps & {
  /** The keys, which are loaded with the first grid and not with the app. */
  Pad: ComponentType<PadProps>
  /** Kept above the keys. */
  view: RefObject<ViewInstance | null>
  /** Answers whether the key did anything: "next" does nothing at the last cell. */
  press: (key: PadKey) => boolean
  /** Writes this in place of what stands there. */
  write: (text: string) => void
  onClose: () => void
}

export const typist = observable.box<Typist | null>(null, {deep: false})

/** Names the cell that the keys write into. By itself, since it changes with every step. */
export const cellName = observable.box('')
export const nameCell = (name: string) => runInAction(() => cellName.set(name))

let stopListening: (() => void) | undefined

export function bringUp(next: Typist) {
  const before = typist.get()
  if (before && before.view !== next.view) before.onClose()
  runInAction(() => typist.set(next))
  stopListening ??= listen()
}

/** With a view: only if the keys write to it. */
export function closeNumberPad(view?: Typist['view']) {
  const last = typist.get()
  if (!last || (view && view !== last.view)) return
  stopListening?.()
  stopListening = undefined
  runInAction(() => typist.set(null))
  last.onClose()
}

function listen() {
  const leaveBack = onBack(() => {
    closeNumberPad()
    return true
  })
  // A dialog has keys of its own, and a sheet that closes takes its grid along.
  const leaveLayers = reaction(
    () => layers.length,
    () => closeNumberPad(),
  )
  const leaveKeyboard = Platform.OS === 'web' ? listenToKeyboard() : undefined
  return () => {
    leaveBack()
    leaveLayers()
    leaveKeyboard?.()
  }
}

function listenToKeyboard() {
  window.addEventListener('keydown', pressed, true)
  window.addEventListener('paste', pasted)
  return () => {
    window.removeEventListener('keydown', pressed, true)
    window.removeEventListener('paste', pasted)
  }
}

const isInField = ({target}: Event) => target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement

function pressed(event: KeyboardEvent) {
  const key = keyOf(event)
  if (!key || isInField(event) || event.ctrlKey || event.metaKey || event.altKey) return
  const didSomething = typist.get()?.press(key)
  // Tab goes on to what stands after the grid.
  if (event.key === 'Tab' && !didSomething) return closeNumberPad()
  // Caught before it reaches the focused cell: Enter would press that cell again.
  event.preventDefault()
  event.stopPropagation()
}

/** One number for the cell that is written to, as if it were typed. */
function pasted(event: ClipboardEvent) {
  const text = plainSigns(event.clipboardData?.getData('text').trim() ?? '')
  const current = typist.get()
  if (!text || !current || isInField(event)) return
  event.preventDefault()
  if (!/^\S*\d\S*$/.test(text)) return Toast.show('只能粘贴一个数字')
  current.write(text)
}
