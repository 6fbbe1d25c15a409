import {useIsFocused, useNavigation, usePreventRemove} from '@react-navigation/native'
import {reaction} from 'mobx'
import {useContext, useEffect, useRef, useSyncExternalStore} from 'react'
import {Platform} from 'react-native'
import {alertConfirm} from '@/component/dialogs/alert'
import {isInputUnderway} from '@/component/dialogs/busy/underway'
import {LayerContext} from '@/component/dialogs/overlay/layerContext'
import {useClose} from '@/component/screens/screen'
import {onBack} from '@/platform/back'

const onUnderway = (changed: () => void) => reaction(isInputUnderway, changed)
const useInputUnderway = () => useSyncExternalStore(onUnderway, isInputUnderway, isInputUnderway)

const usual = {title: '温馨提示', confirmTitle: '返回'}
/** For what closes a form in its own way and takes nothing of it along. */
export const askToLeave = (question?: string) =>
  question ? alertConfirm(question) : alertConfirm('有数据没有保存，是否返回', undefined, undefined, usual)

/** Who is told that nothing was saved enters it a second time. */
const askUnsure = () =>
  alertConfirm('刚才提交的内容没有收到回应，可能已经保存。返回后请先核对，不要重复录入', undefined, undefined, usual)

type Guard = {
  /** Asks before the screen is left. */
  hasChanged: boolean
  /** What was sent was never answered: the question says so, also where nothing was typed. */
  mayBeSaved?: boolean
  /** Keeps it open, as while it saves. */
  isHeld?: boolean
  /** In place of the usual one. */
  question?: string
}

/**
 * Asks before unsaved input is left, by whatever way: the header's buttons, a swipe, the back key, the browser's back.
 * Answers how the screen closes itself, which asks nothing; that tells false where nothing lies below.
 */
export function useLeaveGuard({hasChanged, mayBeSaved = false, isHeld = false, question}: Guard) {
  const navigation = useNavigation()
  const isFocused = useIsFocused()
  const close = useClose()
  const isDone = useRef(false)
  const isUnderway = useInputUnderway()
  const isGuarded = hasChanged || mayBeSaved || isHeld || (isUnderway && isFocused)
  useUnloadGuard(isGuarded)

  usePreventRemove(isGuarded, async ({data}) => {
    if (isDone.current) return navigation.dispatch(data.action)
    if (isHeld) return
    if (await (mayBeSaved ? askUnsure() : askToLeave(question))) navigation.dispatch(data.action)
  })

  // The browser has gone back before the navigation is asked: it is brought back here, and asked in its usual way.
  useEffect(() => {
    if (Platform.OS !== 'web' || !isGuarded || !isFocused) return
    return onBack(by => {
      if (by === 'back') navigation.goBack()
      return by === 'back'
    })
  }, [isGuarded, isFocused, navigation])

  return function closeUnasked() {
    isDone.current = true
    isDone.current = close()
    return isDone.current
  }
}

const formsIn = new WeakMap<object, Set<{current: Guard}>>()

/** The same for what is entered in a sheet: asked once by back, by a tap beside it and by its cross, also for several forms. */
export function useSheetGuard(guard: Guard) {
  const layer = useContext(LayerContext)
  const own = useRef(guard)
  own.current = guard
  useUnloadGuard(guard.hasChanged || !!guard.mayBeSaved || !!guard.isHeld)
  useEffect(() => {
    if (!layer) return
    const forms = formsIn.get(layer) ?? new Set()
    formsIn.set(layer, forms.add(own))
    layer.guard.mayClose = async () => {
      const all = [...forms].map(({current}) => current)
      if (all.some(({isHeld}) => isHeld)) return false
      if (all.some(({mayBeSaved}) => mayBeSaved)) return askUnsure()
      return (!all.some(({hasChanged}) => hasChanged) && !isInputUnderway()) || (await askToLeave())
    }
    return () => void forms.delete(own)
  }, [layer])
}

/** Whether anything that was entered in this sheet is still to be saved. */
export const hasUnsaved = (layer: object) => [...(formsIn.get(layer) ?? [])].some(({current}) => current.hasChanged)

/** Reloading the page, or closing it, is asked about by the browser itself. */
function useUnloadGuard(isGuarded: boolean) {
  useEffect(() => {
    if (Platform.OS !== 'web' || !isGuarded) return
    const ask = (event: Event) => event.preventDefault()
    window.addEventListener('beforeunload', ask)
    return () => window.removeEventListener('beforeunload', ask)
  }, [isGuarded])
}
