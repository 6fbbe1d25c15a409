import {View} from 'react-native'
import {TextButton} from '@/component/basics/text-button'
import {DefaultTheme, r} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'

type Props = {title: string; action?: string; onAction?: () => void; back?: () => void}

/** Over a view that stands beside others on one screen. */
export const ViewTitle = ({title, action, onAction, back}: Props) => (
  <View
    style={{
      minHeight: 44,
      paddingLeft: r(12),
      flexDirection: 'row',
      flexWrap: 'wrap',
      alignItems: 'center',
      backgroundColor: DefaultTheme.colors.primaryBackgroundColor,
    }}
  >
    {back && <TextButton title="返回" onPress={back} />}
    <Txt size={15} bold role="heading" style={{flexGrow: 1}}>
      {title}
    </Txt>
    {!!action && <TextButton title={action} onPress={onAction} />}
  </View>
)
