import {DefaultTheme} from '@/component/basics/theme'

const {colors, border} = DefaultTheme

/** Around a table that stands by itself on a white page. */
export const tableFrame = {
  marginHorizontal: 12,
  marginBottom: 12,
  overflow: 'hidden',
  borderRadius: 6,
  borderWidth: border.borderWidth,
  borderColor: colors.dashLineColor,
} as const
