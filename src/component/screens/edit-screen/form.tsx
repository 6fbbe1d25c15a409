import {observer} from 'mobx-react-lite'
import {useEffect, useMemo, useRef, useState} from 'react'
import {type StyleProp, StyleSheet, View, type ViewStyle} from 'react-native'
import {Footer} from '@/component/basics/footer'
import {PrimaryButton} from '@/component/basics/primary-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {type busy, messageOf} from '@/component/dialogs/busy'
import {FormCards} from '@/component/forms/form-edit-view'
import type {EditStore, RecordParams} from '@/component/forms/form-store'
import {type At, type Drawn, type Told, told} from '@/component/screens/screen'
import {useLoading} from '@/component/screens/screen/useLoading'
import {useReading} from '@/component/screens/screen/useReading'
import {BizParamsStore} from '@/core/bizParamsStore'
import {useGlobalData} from '@/core/inject'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {useTextScale} from '@/platform/text-scale'
import {type Ending, type SaveTable, useSave} from './useSave'

/** What a form is, on a screen of its own and in a sheet alike. */
export type FormTable<S> = SaveTable<S> & {
  /** Tells the store what else was brought along, before the record is loaded. */
  setUp?: (at: At<S>) => void
  /** Which record is meant, where the `id` that was brought is another's, or a new one begins with something. */
  record?: (at: At<S>) => RecordParams
  /**
   * What is proposed or asked once the record and its defaults stand there: whoever asks earlier finds no lines. `read`
   * is `busy` for who is still there.
   */
  opened?: (at: At<S>, read: typeof busy) => unknown
  /** Of the button at the foot, which can tell a total: 确认外发（100）. */
  save?: Told<string, S>
  /** While nothing is there to be saved: the button stays, and is dead. */
  disabled?: Told<boolean, S>
  /** A second button that saves, in its own way: with sharing, with the settlement behind it. */
  otherSave?: SaveTable<S> & {title: Told<string, S>; disabled?: Told<boolean, S>}
  /** Over the cards of these groups of rows. */
  groupTitles?: Record<string, string>
  /** The group of rows that stands below everything else. */
  lastGroup?: string
  /** Over the first row: who it is about, chips, tabs. */
  above?: (at: At<S>) => Drawn
  /** Below the rows: pictures, lines. */
  below?: (at: At<S>) => Drawn
  /** Over the buttons, always in sight: totals, and what doesn't add up. */
  sums?: (at: At<S>) => Drawn
  /** At the foot, before the button: totals, a lesser button. */
  foot?: (at: At<S>) => Drawn
  /** There in place of the buttons while nothing can be saved. */
  readFoot?: (at: At<S>) => Drawn
}

type Props = {at: At<EditStore<any, any>>; table: FormTable<any>}

/**
 * Loads the record and saves it. The form stays in sight while it is loaded anew after a save; `round` is then another
 * one, which begins at the top.
 */
export function useForm<S extends EditStore<any, any>>(at: At<S>, table: FormTable<S>, finish: Ending['finish']) {
  const {store, params} = at
  const hasSaved = useRef(false)
  const {reload, failure, isLoading} = useLoading(async () => {
    try {
      await useGlobalData(BizParamsStore).ready()
      await store.open(table.record?.(at) ?? params)
    } catch (error) {
      // Whoever reads only that the network is gone enters it again.
      throw hasSaved.current ? new Error(`已保存成功。${messageOf(error)}`, {cause: error}) : error
    }
  })
  const read = useReading()
  useEffect(() => {
    if (!isLoading && !failure) table.opened?.(at, read)
  }, [isLoading])
  const [round, setRound] = useState(0)
  async function reopen() {
    hasSaved.current = true
    await reload()
    setRound(round => round + 1)
  }
  const save = useSave(at, table, {finish, reopen})
  const hasCome = useRef(false)
  // What some forms read after their record would overwrite what was typed by then.
  hasCome.current ||= store.isReady && !isLoading
  return {failure, save, isShown: hasCome.current && !failure, round}
}

/** What is asked about before a form is left. */
export const unsavedIn = ({isReady, hasChanged, isSaving, mayBeSaved}: EditStore<any, any>) => ({
  hasChanged: isReady && hasChanged,
  isHeld: isSaving,
  mayBeSaved,
})

export const FormBody = observer(({at, table, style}: Props & {style?: StyleProp<ViewStyle>}) => (
  <KeyboardScroll
    style={style}
    bottomOffset={16}
    keyboardShouldPersistTaps="handled"
    contentContainerStyle={{paddingBottom: 12}}
  >
    {table.above?.(at)}
    <FormCards
      store={at.store}
      titles={table.groupTitles}
      shows={group => !table.lastGroup || group !== table.lastGroup}
    />
    {table.below?.(at)}
    {table.lastGroup && <FormCards store={at.store} shows={group => group === table.lastGroup} />}
  </KeyboardScroll>
))

type FootProps = Props & {onSave: (other?: SaveTable<any>) => void}

/** A total that it tells is written into the button, which isn't drawn anew with every key. */
const useTitle = (title: Told<string, any>, at: At<any>) =>
  useMemo(() => (typeof title === 'string' ? title : () => told(title, at)), [title, at])

export const FormFoot = observer(({at, table, onSave}: FootProps) => {
  const {otherSave, save = '保存'} = table
  const title = useTitle(save, at)
  const textScale = useTextScale()
  const otherTitle = useTitle(otherSave?.title ?? '', at)
  const {isReady, isSaving, canSave} = at.store
  if (!canSave) {
    const readFoot = table.readFoot?.(at)
    return readFoot ? <Footer>{readFoot}</Footer> : null
  }
  const isDead = !isReady || isSaving
  const sums = table.sums?.(at)
  // So that what a button says can be read beside the totals, or else below them.
  const buttons = {...styles.buttons, flexBasis: (otherSave ? 200 : 100) * textScale}
  return (
    <>
      {sums && <View style={styles.sums}>{sums}</View>}
      <Footer>
        {table.foot?.(at)}
        <View style={buttons}>
          {otherSave && (
            <PrimaryButton
              plain
              title={otherTitle}
              disabled={isDead || told(otherSave.disabled ?? false, at)}
              onPress={() => onSave(otherSave)}
              containerStyle={{flex: 1}}
            />
          )}
          <PrimaryButton
            title={title}
            disabled={isDead || told(table.disabled ?? false, at)}
            onPress={() => onSave()}
            containerStyle={{flex: otherSave ? 2 : 1}}
          />
        </View>
      </Footer>
    </>
  )
})

const styles = StyleSheet.create({
  buttons: {flexGrow: 1, flexShrink: 1, flexDirection: 'row', gap: r(12)},
  sums: {
    gap: 4,
    paddingHorizontal: r(16),
    paddingVertical: 8,
    borderTopWidth: DefaultTheme.border.borderWidth,
    borderTopColor: DefaultTheme.colors.divideLineColor,
    backgroundColor: DefaultTheme.colors.primaryBackgroundColor,
  },
})
