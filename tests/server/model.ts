import {expect} from 'vitest'
import type {Db, Row} from '../../server/store/db'
import {type Kind, type KindName, kinds, limits, type World} from './bills'

/** `content` has the earlier bills that it names as they were when it was made. */
export type Bill = {kind: KindName; id: number; content: any; isVoid: boolean}
/** By ledger and keys, joined by blanks. */
export type Sums = Map<string, number>

export const kindOf = (name: string): Kind => kinds[name as KindName]

/** The books once more, in plain sums over valid bills. */
export class Model {
  bills: Bill[] = []
  /** Each save has one of its own. */
  keys = 0
  private start: Sums

  constructor(
    readonly world: World,
    private db: Db,
  ) {
    this.start = this.ledger()
  }

  rowOf = (kind: string, id: number): Row =>
    this.db.get({text: `select flag, ver from "${kindOf(kind).table ?? kind}" where id = ?`, values: [id]}) ?? {}

  /** The earlier bills to which one refers, by the field. */
  refs = (bill: Pick<Bill, 'kind' | 'content'>): [string, Bill][] =>
    Object.keys(kindOf(bill.kind).on ?? {}).map(field => [field, bill.content[field]])

  private isOn = (bill: Bill, earlier: Bill, asPart: boolean) =>
    !bill.isVoid &&
    this.refs(bill).some(([field, {id}]) => id === earlier.id && (field === kindOf(bill.kind).partOf) === asPart)

  /** What is made void with a bill, itself included; nothing if a later one rests on any of it. */
  goesWith(bill: Bill): Bill[] | undefined {
    if (bill.isVoid || this.isUsed(bill) || this.bills.some(other => this.isOn(other, bill, false))) return
    const parts = this.bills.filter(other => this.isOn(other, bill, true)).map(part => this.goesWith(part))
    return parts.includes(undefined) ? undefined : [bill, ...parts.flatMap(part => part ?? [])]
  }

  isUsed = (bill: Bill, next?: object) =>
    !!kindOf(bill.kind).isUsed?.(
      bill,
      this.bills.filter(other => !other.isVoid),
      next,
    )

  /** These bills after one of them was put right: what was counted since stays, since the first count takes that up. */
  withCounts(bills: Bill[], old: Bill, now: Bill): Bill[] {
    const next = [...bills]
    const changes = new Map<string, number>()
    for (const [{kind, content, id}, sign] of [[old, -1] as const, [now, 1] as const])
      for (const [key, amount] of kindOf(kind).books(content, this.world, id))
        if (key[0] === 'stock') changes.set(key.join(' '), (changes.get(key.join(' ')) ?? 0) + sign * amount)
    for (const [key, num] of changes) {
      const place = next.findIndex(
        ({kind, content, id, isVoid}) =>
          kind === 'invAdjust' &&
          !isVoid &&
          id > old.id &&
          kindOf(kind).books(content, this.world, id)[0]?.[0].join(' ') === key,
      )
      const count = next[place]
      if (count) next[place] = {...count, content: {...count.content, more: count.content.more - num}}
    }
    return next
  }

  fits = ({kind, content}: Bill, old?: Bill) =>
    kindOf(kind).fits?.(content, this.sumsOf(this.bills), this.world, old) ?? true

  private sumsOf(bills: Bill[]): Sums {
    const sums = new Map(this.start)
    for (const {kind, id, content} of bills.filter(bill => !bill.isVoid))
      for (const [key, amount] of kindOf(kind).books(content, this.world, id)) {
        const name = key.join(' ')
        sums.set(name, (sums.get(name) ?? 0) + amount)
      }
    return sums
  }

  /** Whether these bills may stand in place of the present ones: a limit stops only what makes things worse. */
  allows(bills: Bill[]): boolean {
    const [before, after] = [this.sumsOf(this.bills), this.sumsOf(bills)]
    const fell = (was: Sums, is: Sums) =>
      [...new Set([...was.keys(), ...is.keys()])].filter(key => {
        const sum = is.get(key) ?? 0
        return sum < 0 && sum < (was.get(key) ?? 0)
      })
    // What clients send back is delivered below 0: that has rules of its own.
    const isFree = (key: string) => /^(money (traded|cash)|progress delivered)/.test(key)
    if (fell(before, after).some(key => !isFree(key))) return false
    const fits = (limit: (typeof limits)[number]) =>
      !fell(limit(before, this.world, bills), limit(after, this.world, bills)).length
    if (!limits.every(fits)) return false
    // No more is paid than a bill comes to at the time. Later it may come to less, and what was given back not have been.
    const isMade = bills.length > this.bills.length
    return [...after].every(([key, paid]) => {
      const [, owner, bill] = /^money paid (\d+) ([1-9]\d*)$/.exec(key) ?? []
      const owed = after.get(`money traded ${owner} ${bill}`) ?? -1
      return !owner || !paid || (owed >= 0 && (!isMade || paid <= owed || paid <= (before.get(key) ?? 0)))
    })
  }

  /** What is stored by the figures of its moment is no plain sum: see `flow.test.ts`. */
  private ledger(): Sums {
    const rows = this.db.all({
      text: `select concat_ws(' ', 'stock', matId, spec1, spec2, holder, quality) key, sum(num) sum from stock group by 1
        union all select concat_ws(' ', 'progress', step, forBill, part, spec1, spec2, holder, quality), num from progress
          where step not in ('begun', 'again', 'loose', 'kept', 'early')
        union all select concat_ws(' ', 'money', account, owner, forBill), cents from balance`,
      values: [],
    })
    return new Map(rows.map(({key, sum}) => [key, sum]))
  }

  /** The server's ledgers say the same, and so does each bill's state. */
  check() {
    const own = (sums: Sums) => [...sums].filter(([, sum]) => sum).sort()
    expect(own(this.ledger())).toEqual(own(this.sumsOf(this.bills)))
    for (const {kind, id, isVoid} of this.bills) {
      const flag = this.rowOf(kind, id).flag
      expect([kind, id, flag < 0]).toEqual([kind, id, isVoid])
    }
  }
}
