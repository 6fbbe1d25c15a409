import {StyleSheet} from 'react-native'
import {hairline, layoutMetrics, r, type Theme} from '@/component/basics/theme'

/** What all rows of a form have in common, whether their value is chosen or typed. */
export const getStyles = ({colors}: Theme) =>
  StyleSheet.create({
    container: {
      minHeight: layoutMetrics.isPadSize() ? r(45) : 50,
      paddingHorizontal: r(12),
      backgroundColor: colors.primaryBackgroundColor,
      // The browser's ring for keyboard users would be cut off by the card's edge.
      outlineOffset: -2,
    },
    /** Underlined while it holds an error. */
    wrapper: {
      flex: 1,
      flexDirection: 'row',
      alignItems: 'center',
      borderBottomWidth: Math.max(0.5, hairline),
      borderBottomColor: colors.redColor,
    },
    subTitleView: {flexShrink: 0, marginLeft: 8},
    errorTips: {position: 'absolute', left: 0, bottom: 1, color: colors.redColor},
  })
