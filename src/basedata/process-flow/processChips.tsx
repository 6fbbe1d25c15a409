import ChevronRight from 'lucide-react-native/icons/chevron-right'
import {Fragment} from 'react'
import {View} from 'react-native'
import {Chip} from '@/component/basics/tag'
import {DefaultTheme} from '@/component/basics/theme'

/** The processes of a flow, one step after the other. */
export const ProcessChips = ({processes}: {processes: {id: number; name?: string}[]}) => (
  <View style={{flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 4, marginTop: 6}}>
    {processes.map(({id, name}, place) => (
      <Fragment key={id}>
        {place > 0 && <ChevronRight size={12} color={DefaultTheme.colors.arrowBackgroundColor} />}
        <Chip text={name} />
      </Fragment>
    ))}
  </View>
)
