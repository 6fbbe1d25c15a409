import {DefaultTheme, r} from '@/component/basics/theme'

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

/** What a card and a frame in it take of the window's width, as `containerWidthMinus` has it. */
export const minusCard = r(16) - 2
