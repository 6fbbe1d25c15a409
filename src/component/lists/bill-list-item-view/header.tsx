import type {ReactNode} from 'react'
import {View} from 'react-native'
import {DividerLineH} from '@/component/basics/divider-line'
import {Txt} from '@/component/basics/txt'

/** The heading of a card, with a line below. */
export const BillListItemViewRenderHeader = ({title, children}: {title?: string; children?: ReactNode}) => (
  <>
    <View style={{flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between'}}>
      <Txt size={15} bold>
        {title}
      </Txt>
      {children}
    </View>
    <DividerLineH style={{marginVertical: 12}} />
  </>
)
