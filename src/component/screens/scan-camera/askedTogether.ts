/** So many requests at a time: on a slow network the answer to one says nothing of when the next will come. */
const atOnce = 4
/** The server answers nobody else meanwhile. */
const mostTogether = 50

/** What several codes stand for; of each that is refused `refusal` says why. */
type Answers<A> = {data: {codes: {data?: A; refusal?: string}[]}}

type Waiting<A> = {code: string; answer: (data: A) => void; fail: (error: unknown) => void}

/** Looks codes up: those that are read while others are on their way go together in the next request. */
export function askedTogether<A>(
  one: (code: string) => Promise<{data: A}>,
  several: (codes: string[]) => Promise<Answers<A>>,
) {
  let waiting: Waiting<A>[] = []
  let running = 0
  async function ask([first, ...others]: Waiting<A>[]) {
    if (!first) return
    if (!others.length) return first.answer((await one(first.code)).data)
    const asked = [first, ...others]
    const {data} = await several(asked.map(({code}) => code))
    for (const [place, {answer, fail}] of asked.entries()) {
      const {data: found, refusal} = data.codes[place] ?? {}
      if (refusal === undefined) answer(found as A)
      else fail(new Error(refusal))
    }
  }
  async function next() {
    if (running >= atOnce || !waiting.length) return
    const asked = waiting.slice(0, mostTogether)
    waiting = waiting.slice(mostTogether)
    running++
    try {
      await ask(asked)
    } catch (error) {
      for (const {fail} of asked) fail(error)
    }
    running--
    void next()
  }
  return (code: string) =>
    new Promise<A>((answer, fail) => {
      waiting.push({code, answer, fail})
      // Those whose request has failed ask again at the same time.
      if (running) setTimeout(next)
      else void next()
    })
}
