const pause = 15 * 60_000
/** Whoever tries under ever new names must not fill the memory. */
const mostNames = 10_000

/** Counts what went wrong under a name, until a quarter of an hour has passed without it. */
export class Tries {
  private counts = new Map<string, {count: number; at: number}>()

  constructor(
    private most: number,
    private clock: () => number,
  ) {}

  /** Whether one more is allowed; it then counts. */
  count(name: string): boolean {
    const now = this.clock()
    const last = this.counts.get(name)
    const count = last && last.at + pause >= now ? last.count : 0
    if (count >= this.most) return false
    this.counts.delete(name)
    this.counts.set(name, {count: count + 1, at: now})
    const [oldest = ''] = this.counts.keys()
    if (this.counts.size > mostNames) this.counts.delete(oldest)
    return true
  }

  /** It went well: it doesn't count. */
  takeBack(name: string) {
    const last = this.counts.get(name)
    if (last) last.count--
  }

  forget(name: string) {
    this.counts.delete(name)
  }
}
