/** Whoever tries under ever new names must not fill the memory. */
const mostNames = 10_000

/** Counts what went wrong under a name. With time it is forgotten, one after another: who goes on is slowed down. */
export class Tries {
  private counts = new Map<string, {count: number; at: number}>()

  constructor(
    private most: number,
    private forgetsAfter: number,
    private clock: () => number,
  ) {}

  /** How long to wait for one more; 0 where it is allowed, and then it counts. */
  count(name: string): number {
    const now = this.clock()
    const last = this.counts.get(name)
    const count = last ? Math.max(0, last.count - (now - last.at) / this.forgetsAfter) : 0
    const tooMany = count + 1 - this.most
    if (tooMany > 0) return tooMany * this.forgetsAfter
    this.counts.delete(name)
    this.counts.set(name, {count: count + 1, at: now})
    const [oldest = ''] = this.counts.keys()
    if (this.counts.size > mostNames) this.counts.delete(oldest)
    return 0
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
