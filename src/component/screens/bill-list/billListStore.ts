import {isVoided} from '@/component/lists/bill-list-item-view/state'
import {PagedStore, type Right} from '@/component/lists/paged-store'

export type BillRow = {id: number | string; flag?: number; [field: string]: any}

/** A bill as its user sees it: the server refuses to void a newer one. `sure` is what it has asked about, and he means. */
export type Seen = {id: string; ver?: number; sure?: string}

/** As the permission map holds them. */
type Rights = {[name in 'add' | 'invaild' | 'invalid']?: Right}

/** A list of bills that can be voided, never deleted. Subclasses carry `@store`. */
export abstract class BillListStore<R extends BillRow = BillRow> extends PagedStore<R> {
  protected readonly findsNumbers = true
  /** Who may add bills to it, and void them; a getter where that depends on the list's kind. */
  protected abstract readonly rights: Rights
  /** A voided bill keeps its place, with its mark, until the next fresh load. Otherwise it leaves the list. */
  protected readonly keepsVoided: boolean = false
  /** Voids a bill on the server. */
  protected abstract invalidate(seen: Seen, bill: R): Promise<unknown>

  get canAdd(): boolean {
    return this.may(this.rights.add)
  }
  get canInvalid(): boolean {
    return this.may(this.rights.invaild ?? this.rights.invalid)
  }
  /** Whether this one can be voided. Some lists have further reasons why not. */
  mayInvalidate(bill: R): boolean {
    return this.canInvalid && !isVoided(bill)
  }
  async invalidateBill(bill: R, sure = '') {
    await this.invalidate({id: String(bill.id), ver: bill.ver, sure}, bill)
    if (this.keepsVoided) this.replaceRow({...bill, flag: -1})
    else this.removeRow(bill.id)
  }
}
