import type {ReactNode} from 'react'
import {Pressable, StyleSheet, View} from 'react-native'
import {busy, ifSure} from '@/component/busy'
import {DividerLineH} from '@/component/divider-line'
import {SwipeRow} from '@/component/swipe-row'
import {Tag} from '@/component/tag'
import {DefaultTheme, r} from '@/component/theme'
import {Txt} from '@/component/txt'
import type {MasterRecord, MasterStore} from './masterStore'

const {colors} = DefaultTheme

export type Shown = {
  title?: string
  /** Beside the title. */
  tag?: string
  /** Below it; empty ones are left out. */
  lines?: (string | undefined)[]
  /** Below these, whatever a text can't say. */
  more?: ReactNode
}

type Props = {
  record: MasterRecord
  shown: Shown
  store: MasterStore<any>
  /** Whether 启用 and 停用 ask first. */
  asks: boolean
  /** Above it. */
  hasLine: boolean
  onPress: () => void
}

export function MasterRow({record, shown: {title, tag, lines = [], more}, store, asks, hasLine, onPress}: Props) {
  const isOff = record.flag === 0
  const action = record.flag === 1 ? '停用' : '启用'
  const toggle = () => store.toggleStatus(record)
  const actions = [
    {
      text: action,
      backgroundColor: action === '启用' ? colors.greenColor : colors.redColor,
      onPress: () => (asks ? ifSure(`确认${action}吗?`, toggle) : busy(toggle)),
    },
  ]
  return (
    <SwipeRow rightItems={store.canDisable ? actions : []}>
      {hasLine && <DividerLineH style={{marginLeft: r(12)}} />}
      <Pressable onPress={onPress} style={({pressed}) => [styles.row, pressed && styles.pressed]}>
        <View style={{flex: 1, gap: 2}}>
          <View style={styles.title}>
            <Txt
              size={15}
              numberOfLines={1}
              color={isOff ? colors.tertiaryInfoColor : undefined}
              style={{flexShrink: 1}}
            >
              {title}
            </Txt>
            {!!tag && <Tag text={tag} tone="waiting" />}
          </View>
          {lines.filter(Boolean).map((line, place) => (
            <Txt key={place} size={12} figures numberOfLines={2} color={colors.tertiaryInfoColor}>
              {line}
            </Txt>
          ))}
          {more}
        </View>
        {isOff && <Tag text="已停用" tone="off" />}
      </Pressable>
    </SwipeRow>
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
})
