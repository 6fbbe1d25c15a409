import type {ReactNode} from 'react'
import {type StyleProp, StyleSheet, type TextStyle, View} from 'react-native'
import {Press} from '@/component/basics/press'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {getStyles} from './styles'

const {colors} = DefaultTheme

export type RowTitleProps = {
  /** A text, or anything to draw in its place. */
  title?: ReactNode
  titleStlye?: StyleProp<TextStyle>
  isRequired?: boolean
  onTitleClick?: () => void
  /** A second label. A text is a link, and shows only with `subTitleHidden` false. */
  subTitle?: ReactNode
  subTitleHidden?: boolean
  subTitleStlye?: StyleProp<TextStyle>
  onSubTitleClick?: () => void
}

/** The left side of a form row. */
export function RowTitle({title, titleStlye, isRequired, onTitleClick, ...props}: RowTitleProps) {
  const label =
    typeof title === 'string' ? (
      <Txt size={15} color={colors.secondaryInfoColor} style={[styles.title, titleStlye]}>
        {title}
      </Txt>
    ) : (
      title
    )
  return (
    <View style={styles.side}>
      {isRequired && (
        <Txt size={15} color={colors.redColor} style={styles.star}>
          *
        </Txt>
      )}
      {onTitleClick ? (
        <Press reach={12} onPress={onTitleClick} style={styles.title}>
          {label}
        </Press>
      ) : (
        label
      )}
      <SubTitle {...props} />
    </View>
  )
}

function SubTitle({subTitle, subTitleHidden = true, subTitleStlye, onSubTitleClick}: RowTitleProps) {
  if (subTitle && typeof subTitle !== 'string') return subTitle
  if (!subTitle || subTitleHidden) return null
  return (
    <Txt
      size={13}
      numberOfLines={1}
      role={onSubTitleClick && 'link'}
      color={onSubTitleClick ? colors.primaryThemeColor : colors.tertiaryInfoColor}
      onPress={onSubTitleClick}
      style={[styles.subTitleView, subTitleStlye]}
    >
      {subTitle}
    </Txt>
  )
}

const styles = {
  ...getStyles(DefaultTheme),
  ...StyleSheet.create({
    side: {alignSelf: 'stretch', flexDirection: 'row', alignItems: 'center', flexShrink: 0, maxWidth: '60%'},
    title: {flexShrink: 1},
    // Hangs in the margin, so that all titles begin on one line.
    star: {position: 'absolute', left: -8},
  }),
}
