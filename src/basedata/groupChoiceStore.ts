type Member = {id: number | string; name?: string; flag?: number}
export type Group<M extends Member> = {id: string; name: string; flag?: number; members: M[]}

/** What the caller has chosen so far; with `chosen` it stays, though it was disabled or left its group since. */
export type GivenChoice = {selectedGroupId?: number | string; selectedIds?: Member['id'][]; chosen?: readonly Member[]}

export const isDisabled = ({flag}: {flag?: number}) => flag !== undefined && flag < 1

/** Groups, one of which is chosen with all or some of its members. Subclasses carry `@store`. */
export abstract class GroupChoiceStore<M extends Member> {
  source: Group<M>[] = []
  selectGroupId?: string
  /** Of members, as texts. */
  selectedIds: string[] = []
  searchToken = ''
  private given: GivenChoice = {}
  private hasBegun = false
  private newestLoad = 0

  protected abstract fetchGroups(query: object): Promise<Group<M>[]>

  /** Begins with what the caller has chosen. What the user makes of it stays, whatever he searches for. */
  async load(given: GivenChoice) {
    const load = ++this.newestLoad
    const groups = await this.fetchGroups({pageSize: 0, wrapper: 'true', searchToken: this.searchToken})
    if (load === this.newestLoad) this.show(groups, given)
  }
  private show(groups: Group<M>[], given: GivenChoice) {
    const {selectedGroupId, selectedIds, chosen = []} = given
    this.given = given
    this.source = groups
      .filter(group => !isDisabled(group) || this.isGiven(group))
      .map(group => (this.isGiven(group) ? {...group, members: withLost(group.members, chosen as M[])} : group))
    if (this.hasBegun) return
    this.hasBegun = true
    if (selectedGroupId) this.selectGroupId = String(selectedGroupId)
    if (selectedIds?.length) this.selectedIds = selectedIds.map(String)
  }
  setSearchToken(text: string) {
    this.searchToken = text
  }

  private isGiven({id}: Group<M>) {
    return id === String(this.given.selectedGroupId)
  }
  /** Nobody chooses a disabled member anew; one that was chosen can be left out. */
  canChoose(group: Group<M>, member: M) {
    return !isDisabled(member) || (this.isGiven(group) && !!this.given.selectedIds?.some(id => isSame(id, member.id)))
  }
  isChosen(group: Group<M>, {id}: M) {
    return group.id === this.selectGroupId && this.selectedIds.includes(String(id))
  }
  /** With only its chosen members, in their order. */
  get selectedGroup(): Group<M> | undefined {
    const group = this.source.find(({id}) => id === this.selectGroupId)
    return group && {...group, members: group.members.filter(member => this.isChosen(group, member))}
  }
  selectGroup(group: Group<M>) {
    this.selectGroupId = group.id
    this.selectedIds = group.members.filter(member => this.canChoose(group, member)).map(({id}) => String(id))
  }
  /** A tap in another group leaves the chosen one: the member is ticked there, where it has it too. */
  toggle(group: Group<M>, {id}: M) {
    const text = String(id)
    if (!this.source.some(({id}) => id === this.selectGroupId)) {
      this.selectGroupId = group.id
      this.selectedIds = [text]
    } else if (this.selectedIds.includes(text)) this.selectedIds = this.selectedIds.filter(other => other !== text)
    else this.selectedIds = [...this.selectedIds, text]
  }
}

const isSame = (a: Member['id'], b: Member['id']) => String(a) === String(b)

/** What has left a group since stands where it stood. */
function withLost<M extends Member>(members: readonly M[], chosen: readonly M[]): M[] {
  const all = [...members]
  chosen.forEach((one, place) => {
    if (all.some(({id}) => isSame(id, one.id))) return
    const before = all.findIndex(({id}) => isSame(id, chosen[place - 1]?.id ?? ''))
    all.splice(before + 1, 0, one)
  })
  return all
}
