import type {ReactNode} from 'react'
import {StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {DefaultTheme, Screen} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {openLayer} from '@/component/dialogs/overlay/layers'
import {SheetHeader, sheetFrame} from '@/component/dialogs/sheet-header'

const {colors} = DefaultTheme

/** What is behind a row of the dashboard, in a sheet that a tap beside it closes. */
export const openDetail = (title: string, content: ReactNode) =>
  openLayer(close => (
    <View role="dialog" aria-label={title} style={styles.sheet}>
      <SheetHeader title={title} onClose={close} />
      {content}
    </View>
  ))

const nbsp = '\u00a0'

type Props = {
  children: ReactNode
  /** Two sums under one label: "外发/接收: 120 / 85". */
  label: string
  sums: [whole: unknown, done: unknown]
}

/** Whose detail it is, and its two sums. */
export const DetailHead = ({children, label, sums: [whole, done]}: Props) => (
  <>
    <View style={styles.head}>
      <View style={{flex: 1, minWidth: 100}}>{children}</View>
      <Txt size={12} color={colors.secondaryInfoColor}>
        {label + nbsp}
        <Txt size={15} bold figures color={colors.primaryInfoColor}>
          {String(whole ?? 0)}
        </Txt>
        {`${nbsp}/${nbsp}`}
        <Txt size={15} bold figures color={colors.redColor}>
          {String(done ?? 0)}
        </Txt>
      </Txt>
    </View>
    <DividerLineH />
  </>
)

const styles = StyleSheet.create({
  sheet: {...sheetFrame, height: Screen.height - 181},
  head: {
    minHeight: 52,
    paddingHorizontal: 12,
    paddingVertical: 8,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: 12,
  },
})
