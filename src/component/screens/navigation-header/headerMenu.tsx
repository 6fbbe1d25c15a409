import Ellipsis from 'lucide-react-native/icons/ellipsis'
import {observer} from 'mobx-react-lite'
import {DropDownList} from '@/component/choosers/drop-down-list'

type Item = {title: string; onPress: () => unknown}

/** What else can be done with what a screen shows, behind three dots at the header's right. Without items there are none. */
export const HeaderMenu = observer(({items}: {items: readonly (Item | false | undefined)[]}) => {
  const shown = items.filter(item => !!item)
  if (!shown.length) return null
  return <DropDownList source={Ellipsis} items={shown} onItemClickAtIndex={(_place, {onPress}) => onPress()} />
})
