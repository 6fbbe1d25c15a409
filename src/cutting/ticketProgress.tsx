import Printer from 'lucide-react-native/icons/printer'
import {observer} from 'mobx-react-lite'
import {View} from 'react-native'
import {DefaultTheme} from '@/component/basics/theme'
import {Txt} from '@/component/basics/txt'
import {useGlobalData} from '@/core/inject'
import {type TicketsOf, TicketsUnderWay, textOf} from '@/print/ticketWork'

const color = DefaultTheme.colors.primaryThemeColor

const Progress = observer((tickets: TicketsOf) => {
  const job = useGlobalData(TicketsUnderWay).of(tickets)
  if (!job) return null
  return (
    <View style={{flexDirection: 'row', alignItems: 'center', gap: 6, marginTop: 6}}>
      <Printer size={14} color={color} />
      <Txt figures color={color}>
        正在打印菲票 {textOf(job)}
      </Txt>
    </View>
  )
})

/** Among the lines of a cutting record: how far its tickets are, while they are printed. */
export const ticketLine = (recordId: number) => ({
  type: 'custome' as const,
  hidden: !useGlobalData(TicketsUnderWay).of({recordId}),
  children: <Progress recordId={recordId} />,
})
