import {observer} from 'mobx-react-lite'
import type {ComponentProps} from 'react'
import {SearchBar} from '@/component/lists/search-bar'

type Props = Pick<ComponentProps<typeof SearchBar>, 'placeholder' | 'onChangeText' | 'onSearch'> & {text: () => string}

const style = {paddingRight: 0, paddingTop: 0, marginBottom: 6}

/** Above the tiles of a section. By itself, so that a letter that is typed draws no tile anew. */
export const TileSearch = observer(({text, ...props}: Props) => (
  <SearchBar
    filterHidden
    value={text()}
    leftMargin={0}
    style={style}
    clearContent={() => props.onChangeText?.('')}
    {...props}
  />
))
