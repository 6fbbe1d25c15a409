import {observer} from 'mobx-react-lite'
import {ScrollView} from 'react-native'
import {EmptyView} from '@/component/lists/empty-view'
import {SearchBar} from '@/component/lists/search-bar'
import {useLoading} from '@/component/screens/screen/useLoading'
import {GroupBlock} from './groupBlock'
import type {GivenChoice, GroupChoiceStore} from './groupChoiceStore'

type Props = {
  store: GroupChoiceStore<{id: number | string; name?: string}>
  given: GivenChoice
  /** What is said where there are none at all. */
  nothing?: string
}

/** Groups to choose one of, with a search. */
export const GroupChoice = observer(({store, given, nothing}: Props) => {
  const {source, selectGroupId} = store
  const {reload, failure, isLoading} = useLoading(() => store.load(given))
  return (
    <>
      <SearchBar filterHidden value={store.searchToken} onChangeText={store.setSearchToken} onSearch={reload} />
      <ScrollView style={{flex: 1}} contentContainerStyle={{paddingBottom: 12}} keyboardShouldPersistTaps="handled">
        {!source.length && (failure || (!isLoading && <EmptyView desc={store.searchToken ? undefined : nothing} />))}
        {source.map(group => (
          <GroupBlock
            key={group.id}
            name={group.name}
            isChosen={group.id === selectGroupId}
            onChoose={() => store.selectGroup(group)}
            tiles={group.members.map(member => ({
              key: member.id,
              name: member.name,
              isChosen: store.isChosen(group, member),
              onPress: () => store.toggle(group, member),
            }))}
          />
        ))}
      </ScrollView>
    </>
  )
})
