import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

const {colors} = DefaultTheme

type Props = {title: string; sums: [whole: unknown, done: unknown]}

/** What was ordered or sent out, and in red what of it is there: "下单数/完成：600 / 120". */
export const TwoSums = ({title, sums: [whole, done]}: Props) => (
  <Txt size={13} figures color={colors.secondaryInfoColor}>
    {title}
    <Txt size={15} bold figures>
      {String(whole ?? 0)}
    </Txt>
    {' / '}
    <Txt size={15} bold figures color={colors.redColor}>
      {String(done ?? 0)}
    </Txt>
  </Txt>
)
