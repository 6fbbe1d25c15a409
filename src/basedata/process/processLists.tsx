import {observer} from 'mobx-react-lite'
import type {ComponentProps, ReactNode} from 'react'
import {useFresh} from '@/component/screens/screen/useFresh'
import {useLoading} from '@/component/screens/screen/useLoading'
import {KeyboardScroll} from '@/platform/keyboard-scroll'
import {TemplateSection} from './templateSection'

type Props = ComponentProps<typeof TemplateSection> & {
  /** Shows the own processes. */
  children: ReactNode
}

/** The factory's own processes above the built-in ones. What did not come can be asked for again. */
export const ProcessLists = observer(({children, ...templates}: Props) => {
  const {store} = templates
  const {refresh, failure, outdated} = useLoading(store.load)
  useFresh(refresh)
  const {process, hasTemplates} = store
  if (failure && !process && !hasTemplates) return failure
  return (
    <KeyboardScroll
      style={{flex: 1}}
      bottomOffset={16}
      contentContainerStyle={{paddingBottom: 12}}
      keyboardShouldPersistTaps="handled"
    >
      {outdated}
      {(!process && failure) || children}
      <TemplateSection {...templates} />
      {!hasTemplates && failure}
    </KeyboardScroll>
  )
})
