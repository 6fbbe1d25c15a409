import ChevronRight from 'lucide-react-native/icons/chevron-right'
import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Tag} from '@/component/basics/tag'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {busy, ifSure} from '@/component/dialogs/busy'
import {type SwipeAction, SwipeRow} from '@/component/lists/swipe-row'
import type {MasterRecord, MasterStore} from './masterStore'

const {colors} = DefaultTheme

export type Shown = {
  title?: string
  /** Before the title. */
  icon?: ReactNode
  /** Beside the title; empty ones are left out. */
  tag?: string | (string | undefined)[]
  /** Below it; empty ones are left out. */
  lines?: (string | undefined)[]
  /** Below these, whatever a text can't say. */
  more?: ReactNode
  /** At the right, where a disabled one says so. */
  side?: ReactNode
  hasArrow?: boolean
  /** What a disabled one is called. */
  off?: string
  /** Behind the switch to disable it. */
  actions?: SwipeAction[]
}

type RowProps = {
  record: {flag: number}
  shown: Shown
  /** Above it. */
  hasLine: boolean
  onPress: () => void
}

type Props = RowProps & {
  record: MasterRecord
  store: MasterStore<any>
  /** Whether 启用 and 停用 ask first. */
  asks: boolean
  toggled?: string
}

export function MasterRow({store, asks, toggled, ...row}: Props) {
  const {record, shown} = row
  const {actions = []} = shown
  const action = record.flag === 1 ? '停用' : '启用'
  const toggle = () => store.toggleStatus(record)
  async function askFirst() {
    const loss = record.flag === 1 && store.lossBy ? await busy(async () => store.lossBy?.(record)) : {value: ''}
    if (!loss) return
    const question = [loss.value, `确认${action}吗?`].filter(Boolean).join('\n')
    await ifSure(question, toggle, {about: shown.title, success: toggled})
  }
  const flip = {
    text: action,
    backgroundColor: action === '启用' ? colors.greenColor : colors.redColor,
    onPress: () => (asks ? askFirst() : busy(toggle, {success: toggled})),
  }
  return (
    <SwipeRow rightItems={store.canDisable ? [flip, ...actions] : actions}>
      <RecordRow {...row} />
    </SwipeRow>
  )
}

/** The same where records are only chosen. */
export function RecordRow({record, shown, hasLine, onPress}: RowProps) {
  const {title, icon, tag, lines = [], more, side, hasArrow, off = '已停用'} = shown
  const isOff = record.flag < 1
  return (
    <>
      {hasLine && <DividerLineH style={{marginLeft: r(12)}} />}
      {/* A button in a button is no valid HTML. */}
      <Pressable
        role={side && !isOff ? undefined : 'button'}
        onPress={onPress}
        style={({pressed}) => [styles.row, pressed && styles.pressed]}
      >
        <View style={{flex: 1, gap: 2}}>
          <View style={styles.title}>
            {icon}
            <Txt
              size={15}
              numberOfLines={2}
              color={isOff ? colors.tertiaryInfoColor : undefined}
              style={{flexShrink: 1}}
            >
              {title}
            </Txt>
            {[tag].flat().map(
              (text, place) =>
                !!text && (
                  <View key={place} style={styles.tag}>
                    <Tag text={text} tone="waiting" />
                  </View>
                ),
            )}
          </View>
          {lines.filter(Boolean).map((line, place) => (
            <Txt key={place} size={12} figures numberOfLines={2} color={colors.secondaryInfoColor}>
              {line}
            </Txt>
          ))}
          {more}
        </View>
        {isOff ? <Tag text={off} tone="off" /> : side}
        {hasArrow && <ChevronRight size={16} color={colors.arrowBackgroundColor} />}
      </Pressable>
    </>
  )
}

const styles = StyleSheet.create({
  row: {
    minHeight: DefaultTheme.list.listHeightLg,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingVertical: 10,
    paddingHorizontal: r(12),
    backgroundColor: colors.primaryBackgroundColor,
  },
  pressed: {backgroundColor: colors.cardBackgroundColor},
  title: {flexDirection: 'row', alignItems: 'center', gap: 6},
  // Several names in one tag leave room for the record's own.
  tag: {maxWidth: '65%'},
})
