import {observer} from 'mobx-react-lite'
import {ScrollView} from 'react-native'
import {EmptyView} from '@/component/lists/empty-view'
import {SearchBar} from '@/component/lists/search-bar'
import {useLoading} from '@/component/screens/screen/useLoading'
import {markedName} from '@/core/names'
import {GroupBlock} from './groupBlock'
import {type GivenChoice, type GroupChoiceStore, isDisabled} from './groupChoiceStore'

type Props = {
  store: GroupChoiceStore<{id: number | string; name?: string; flag?: number}>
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
            name={markedName(group.name, isDisabled(group))}
            isChosen={group.id === selectGroupId}
            onChoose={() => store.selectGroup(group)}
            tiles={group.members.map(member => ({
              key: member.id,
              name: member.name,
              badge: isDisabled(member) ? '停用' : undefined,
              isChosen: store.isChosen(group, member),
              onPress: store.canChoose(group, member) ? () => store.toggle(group, member) : undefined,
            }))}
          />
        ))}
      </ScrollView>
    </>
  )
})
