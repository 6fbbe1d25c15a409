import {vi} from 'vitest'

type Sent = {apiKey: string; [field: string]: any}

/** Answers every request with `data`, or fails where it throws. Answers the list of what was sent. */
export function answerRequests(data: (sent: Sent) => unknown): Sent[] {
  const sent: Sent[] = []
  vi.stubGlobal('fetch', async (_address: string, {body}: {body: string}) => {
    const request = JSON.parse(body)
    sent.push(request)
    const answer = JSON.stringify({code: 0, data: data(request)})
    return new Response(answer)
  })
  return sent
}

/** Rows with these ids, each named after its id. */
export const rows = (from: number, to: number) =>
  Array.from({length: to - from + 1}, (_, i) => ({id: from + i, name: `供应商${from + i}`}))
