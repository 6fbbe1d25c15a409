type Member = {id: number | string}
export type Group<M extends Member> = {id: string; name: string; members: M[]}

/** What the caller has chosen so far. */
export type GivenChoice = {selectedGroupId?: number | string; selectedIds?: Member['id'][]}

/** Groups, one of which is chosen with all or some of its members. Subclasses carry `@store`. */
export abstract class GroupChoiceStore<M extends Member> {
  source: Group<M>[] = []
  selectGroupId?: string
  /** Of members, as texts. */
  selectedIds: string[] = []
  searchToken = ''
  private newestLoad = 0

  protected abstract fetchGroups(query: object): Promise<Group<M>[]>

  /** Also brings back what the caller has chosen. */
  async load(given: GivenChoice) {
    const load = ++this.newestLoad
    const groups = await this.fetchGroups({pageSize: 0, flag: 1, wrapper: 'true', searchToken: this.searchToken})
    if (load === this.newestLoad) this.show(groups, given)
  }
  private show(groups: Group<M>[], {selectedGroupId, selectedIds}: GivenChoice) {
    this.source = groups
    if (selectedGroupId) this.selectGroupId = String(selectedGroupId)
    if (selectedIds?.length) this.selectedIds = selectedIds.map(String)
  }
  setSearchToken(text: string) {
    this.searchToken = text
  }

  isChosen(group: Group<M>, {id}: M) {
    return group.id === this.selectGroupId && this.selectedIds.includes(String(id))
  }
  /** With only its chosen members, in their order. */
  get selectedGroup(): Group<M> | undefined {
    const group = this.source.find(({id}) => id === this.selectGroupId)
    return group && {...group, members: group.members.filter(member => this.isChosen(group, member))}
  }
  selectGroup({id, members}: Group<M>) {
    this.selectGroupId = id
    this.selectedIds = members.map(member => String(member.id))
  }
  /** A member of another group makes that one the chosen group, with this member alone. */
  toggle(group: Group<M>, {id}: M) {
    const selectedIds = group.id === this.selectGroupId ? this.selectedIds : []
    const text = String(id)
    this.selectGroupId = group.id
    this.selectedIds = selectedIds.includes(text) ? selectedIds.filter(other => other !== text) : [...selectedIds, text]
  }
}
